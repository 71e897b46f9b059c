/*
 * Asks for confirmations through a fake channel, and checks what the caller gets and which texts
 * the view would show. `setUp` plays the view and answers each question with the next entry of
 * `answers`. Theme and locale come from the configuration in a temporary home, where a locale set
 * by one test stays for the next.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { getGlobalCfg } from "#app/config/index.ts";
import type { Question } from "#app/constants/channels.ts";
import { locales } from "#app/i18n/locales/index.ts";
import { useTemporaryHome } from "#test/bridge/testBridge.ts";
import { createConfirmations, formatContent } from "./confirmation.ts";

let restoreHome: () => void;
beforeAll(() => {
  restoreHome = useTemporaryHome();
  getGlobalCfg().set("theme", "dark");
});
afterAll(() => restoreHome());

const setUp = (answers: unknown[]) => {
  let reply = (_id: string, _answer: never) => {};
  const hidden = vi.fn();
  const notify = vi.fn((_channel: string, { id }: Question) => {
    // The answer comes only after `notify` has returned, and `reply` is looked up at that time, so
    // the listener may be registered after the question is sent.
    queueMicrotask(() => {
      // meant for a question of the previous document
      reply("other", true as never);
      reply(id, answers.shift() as never);
    });
  });
  const confirmations = createConfirmations({
    notify: notify as never,
    listen: (_event, listener) => {
      reply = listener as unknown as typeof reply;
      // Once the listener is removed, later answers go nowhere.
      return () => {
        reply = () => {};
      };
    },
  });
  return { ...confirmations, notify, hidden };
};

it.each([
  { answer: true, outcome: true },
  { answer: false, outcome: new Error("User rejected confirmation") },
  { answer: undefined, outcome: new Error("User rejected confirmation") },
  { answer: new Error("the view is gone"), outcome: new Error("the view is gone") },
])("resolves or rejects with the view's answer ($answer) and hides the view once", async ({ answer, outcome }) => {
  const { onConfirmationDialogCallbacks, allowVSPHost, hidden } = setUp([answer]);
  onConfirmationDialogCallbacks(() => {}, hidden);
  // Turning a rejection into a value lets one comparison cover both kinds of outcome. The stray
  // `true` for the id "other" would show up here as a wrong acceptance in the rows that expect an
  // error.
  expect(await allowVSPHost("https://vsp").catch((error) => error)).toEqual(outcome);
  expect(hidden).toHaveBeenCalledTimes(1);
});

it("distinguishes a wallet to remove from another one whose name has invisible characters too", async () => {
  const { onConfirmationDialogCallbacks, removeWallet, notify } = setUp([true]);
  onConfirmationDialogCallbacks(
    () => {},
    () => {},
  );
  await removeWallet("mine\u200b", true, false);
  expect(JSON.stringify(notify.mock.lastCall)).toContain(JSON.stringify("mine\\u{200b}"));
});

it("shows one confirmation at a time, and the next one after a failure", async () => {
  const { onConfirmationDialogCallbacks, seed, notify, hidden } = setUp([true, true]);
  await expect(seed("00", "mine")).rejects.toThrow("Confirmation dialog CB not setup");
  onConfirmationDialogCallbacks(() => {}, hidden);
  const [first, second] = await Promise.allSettled([seed("00", "mine"), seed("01", "mine")]);
  expect(first.status).toBe("fulfilled");
  expect(second).toMatchObject({ reason: new Error("already showing confirmation") });
  // text with invalid characters is rejected before anything is shown
  await expect(seed("\ud800", "mine")).rejects.toThrow();
  await expect(seed("02", "mine")).resolves.toBe(true);
  // Only "00", once the callbacks are set, and "02" reach the view; the calls that failed sent no
  // question and used up no answer.
  expect(notify).toHaveBeenCalledTimes(2);
});

it.each(["\0", "\v", "\x7f", "\x85", "\ufdd0", "\u{1ffff}", "\ud83d", "\ude00\ud83d"])(
  "refuses %j, which would show as nothing",
  (text) => {
    // The letters on both sides keep the text from being blank and leave a lone surrogate without
    // a partner.
    expect(() => formatContent({ title: { id: "", m: "" }, content: [`a${text}b`] })).toThrow("can't be shown");
  },
);

it("shows translated texts, else the default ones, and nothing blank", () => {
  const french = locales.find(({ key }) => key === "fr")!;
  vi.spyOn(french, "messages", "get").mockReturnValue({ full: "<où>", empty: "" });
  getGlobalCfg().set("locale", "fr");
  const message = (id: string) => ({ id, m: "default" });
  const request = { title: message("full"), content: [message("empty"), [message("missing")], { atoms: 0 }] };
  // An empty translation counts as a missing one, nested content becomes a flat list, and the
  // amount has the French decimal comma.
  expect(formatContent(request)).toEqual({
    title: "<où>",
    content: ["default", "default", "0,00000 TAV"],
    theme: "dark",
  });
  getGlobalCfg().set("locale", "xx");
  expect(formatContent(request).title).toBe("default");
});

// One TAV is 100,000,000 atoms. At least five decimals are shown and up to eight where needed, so
// 123,400,000,000 atoms end in five zeros while a single atom takes all eight places.
it.each([
  { locale: "en", atoms: 123_456_789_012, text: "1234.56789012 TAV" },
  { locale: "en", atoms: 1, text: "0.00000001 TAV" },
  // thousands must not look like a fraction
  { locale: "en", atoms: 123_400_000_000, text: "1234.00000 TAV" },
  { locale: "de", atoms: 123_400_000_000, text: "1234,00000 TAV" },
])("shows $atoms atoms as $text in the language $locale", ({ locale, atoms, text }) => {
  getGlobalCfg().set("locale", locale);
  expect(formatContent({ title: { id: "", m: "" }, content: [{ atoms }] }).content).toEqual([text]);
});
