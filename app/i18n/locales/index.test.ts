/*
 * Checks which table key a system's language tag leads to, and that a user's own texts form a new
 * record beside the shared English ones.
 */
import { describe, expect, it } from "vitest";
import staticDefaults from "../extracted/static/index.ts";
import { appLocaleFromSystemLocale, en, localeOf, locales, messagesFrom, withMessages } from "./index.ts";

describe("finds the language for a system's tag", () => {
  // "zh-SG" gets English although "zh" exists, because no tag is shortened to its language.
  // "toString" would find an inherited method if the lookup didn't ask for own keys.
  it.each([
    ["de-AT", "de"],
    ["en-AU", "en-AU"],
    ["pt-PT", "pt-BR"],
    ["zh-TW", "zh-HK"],
    ["zh-SG", "en"],
    ["es-ES", "en"],
    ["", "en"],
    ["toString", "en"],
  ])("%o shows %s", (tag, key) => {
    expect(appLocaleFromSystemLocale(tag)).toBe(key);
  });

  it("keeps every key of the table", () => {
    expect(locales.map(({ key }) => appLocaleFromSystemLocale(key))).toEqual(locales.map(({ key }) => key));
  });
});

describe("the user's own texts", () => {
  it("create a new record and leave the shared tables unchanged", () => {
    // `messagesFrom` drops `meta` and the number 3, so one text is left.
    const custom = withMessages(en, messagesFrom({ "appMenu.quit": "Bye", meta: { version: "1" }, "a.number": 3 }));
    expect(custom.messages).toEqual({ "appMenu.quit": "Bye" });
    expect(localeOf("en")?.messages["appMenu.quit"]).toBe("Quit");
    expect(staticDefaults["appMenu.quit"]).toBe("Quit");
  });

  it.each([[["a"]], ["text"], [null]])("are refused when the file holds %o", (content) => {
    expect(() => messagesFrom(content)).toThrow("no table of message texts");
  });
});
