/*
 * Runs custom translation texts through loading, merging with a locale, and the menus that show
 * them. Each case writes a real file into a temporary home and loads it through stubbed dialogs.
 * The loaded texts live in the translation module and survive from one test to the next; only the
 * configured locale is reset.
 */
import { symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Menu, MenuItemConstructorOptions } from "electron";
import { afterAll, beforeEach, expect, it, vi } from "vitest";
import { setConfigData } from "#app/config/index.ts";
import { LOCALE } from "#app/constants/config.ts";
import { localeOf } from "#app/i18n/locales/index.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { TestWindow } from "#test/mainProcess/testWindows.ts";
import {
  currentLocalePlusCustomMsgs,
  getCustomTranslationMessages,
  loadCustomTranslation,
  withAllMessages,
} from "./customTranslation.ts";
import { createMenus } from "./menus.ts";

const { home, remove } = createTestHome();
afterAll(remove);
const app = { getLocale: () => "de-AT" };

/**
 * Without content the dialog counts as cancelled. Returns the arguments of the first error box, or
 * undefined if none was shown.
 */
const load = async (content?: string, file = join(home, "texts.json")) => {
  writeFileSync(file, content ?? "");
  const showErrorBox = vi.fn();
  const showOpenDialog = async () => ({
    canceled: content === undefined,
    filePaths: content === undefined ? [] : [file],
  });
  await loadCustomTranslation(app, { showErrorBox, showOpenDialog });
  return showErrorBox.mock.calls[0];
};

beforeEach(() => setConfigData(LOCALE, "en"));

it("replaces an unknown locale by the system's", () => {
  setConfigData(LOCALE, "xx");
  expect(currentLocalePlusCustomMsgs(app).key).toBe("de");
});

it("applies the user's texts to one locale, and only those of the last file", async () => {
  await load('{ "appMenu.cut": "Snip", "appMenu.copy": "Clone" }');
  // The second file replaces the first as a whole, so "Snip" is gone and cut is "Cut" again. The
  // empty text falls back to "Paste", and the entry that is no string does not make the file fail.
  await load('{ "appMenu.copy": "Twin", "appMenu.paste": "", "meta": {} }');
  const { messages } = currentLocalePlusCustomMsgs(app);
  expect(["cut", "copy", "paste"].map((name) => messages[`appMenu.${name}`])).toEqual(["Cut", "Twin", "Paste"]);
  expect(withAllMessages(localeOf("fr")).messages["appMenu.copy"]).not.toBe("Twin");
});

it.each(["[1, 2]", '"text"', "null", "{ broken"])("refuses a translation file that holds %s", async (content) => {
  const before = getCustomTranslationMessages();
  const [title, text] = (await load(content)) ?? [];
  expect(title).toBe("Error loading translation file");
  expect(text).not.toBe("");
  // Compares identity: a refused file must leave the earlier texts in place, not replace them with
  // an equal or empty set.
  expect(getCustomTranslationMessages()).toBe(before);
});

it("reads no translation through a link, which could lead to any file of the user", async () => {
  const before = getCustomTranslationMessages();
  const [secrets, link] = [join(home, "secrets.json"), join(home, "de.json")];
  symlinkSync(secrets, link);
  // The link dangles until `load` writes through it, which creates secrets.json with a valid
  // translation. Thus only the link can be the reason for the refusal.
  const [, text] = (await load('{ "appMenu.copy": "secret" }', link)) ?? [];
  expect(text).toBe(`${link} leads to ${secrets}. Please choose that file itself.`);
  expect(getCustomTranslationMessages()).toBe(before);
});

it("offers the menu items for the clicked element, in the current language", async () => {
  await load('{ "appMenu.copy": "Clone" }');
  const popup = vi.fn();
  const menu = {
    buildFromTemplate: (items: MenuItemConstructorOptions[]) => ({
      popup: () => popup(items.map(({ label }) => label)),
    }),
    setApplicationMenu: () => {},
  } as unknown as typeof Menu;
  const window = new TestWindow();
  const showIn = createMenus(menu, {
    mainWindow: window.asWindow,
    confirmView: {} as never,
    requestClose: () => {},
    loadTranslation: () => {},
  });
  const rightClick = (isEditable: boolean, selectionText: string) => {
    popup.mockClear();
    window.contents.emit("context-menu", {}, { isEditable, selectionText, x: 1, y: 1 });
    // Flattens calls, arguments and label lists into one list of labels. It is empty if no menu
    // popped up; an item without a label gives undefined.
    return popup.mock.calls.flat(2);
  };
  showIn(withAllMessages());
  // The context menu must follow the latest locale, so the second call has to win.
  showIn({ ...withAllMessages(), messages: { ...withAllMessages().messages, "appMenu.selectAll": "Everything" } });
  expect(rightClick(false, " ")).toEqual([]);
  expect(rightClick(false, "text")).toEqual(["Clone", undefined, "Everything"]);
  expect(rightClick(true, "")).toEqual(["Cut", "Clone", "Paste", undefined, "Everything"]);
});
