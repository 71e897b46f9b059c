/*
 * Plays key presses to a fake page and watches which of two things follows: the clipboard's text
 * is inserted, or the page pastes by itself. The decision about a key is synchronous and shows in
 * `preventDefault`; the clipboard is asked asynchronously, so the pasted result has to be awaited.
 */
import type { WebContents } from "electron";
import { expect, it, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { TestContents } from "#test/mainProcess/testWindows.ts";
import { pasteFor } from "./paste.ts";

const setUp = (hasFiles: boolean) => {
  const page = Object.assign(new TestContents(), { paste: vi.fn(), insertText: vi.fn() });
  const clipboard = { has: async () => hasFiles, readText: async () => "/home/anna/taxes" };
  const paste = pasteFor(page as unknown as WebContents, clipboard);
  const press = (input: object, defaultPrevented = false) => {
    // Tells whether the press was taken from the page, which is decided before `emit` returns.
    const preventDefault = vi.fn();
    page.emit("before-input-event", { preventDefault, defaultPrevented }, { type: "keyDown", ...input });
    return preventDefault.mock.calls.length > 0;
  };
  return { page, paste, press };
};

// The character decides if it is printable ASCII: on Dvorak, the key at `KeyV` types k, so Ctrl
// with it is no paste. The Russian м is outside that range, so there the key's place decides.
it.each([
  { name: "Ctrl+V", input: { control: true, key: "v", code: "KeyV" }, isPaste: true },
  { name: "Cmd+V", input: { meta: true, key: "V", code: "KeyV" }, isPaste: true },
  { name: "Shift+Insert", input: { shift: true, key: "Insert", code: "Insert" }, isPaste: true },
  { name: "the Paste key", input: { key: "Paste", code: "Paste" }, isPaste: true },
  { name: "Ctrl+V on a Russian keyboard", input: { control: true, key: "м", code: "KeyV" }, isPaste: true },
  { name: "Ctrl+V on a Dvorak keyboard", input: { control: true, key: "v", code: "Period" }, isPaste: true },
  { name: "Ctrl+K on a Dvorak keyboard", input: { control: true, key: "k", code: "KeyV" }, isPaste: false },
  { name: "V", input: { key: "v", code: "KeyV" }, isPaste: false },
  { name: "Insert", input: { shift: false, key: "Insert", code: "Insert" }, isPaste: false },
])("$name pastes: $isPaste", ({ input, isPaste }) => {
  expect(setUp(true).press(input)).toBe(isPaste);
});

it.each([true, false])("gives the page only the path of a copied folder: %s", async (hasFiles) => {
  const { page, paste, press } = setUp(hasFiles);
  // The inserted texts, then the number of the page's own pastes: one of the two stays empty or
  // zero.
  const pasted = () => [page.insertText.mock.calls.flat(), page.paste.mock.calls.length];
  press({ control: true, key: "v" });
  await eventually(() => expect(pasted()).toEqual(hasFiles ? [["/home/anna/taxes"], 0] : [[], 1]));
  paste();
  await eventually(() => expect(pasted()).toEqual(hasFiles ? [["/home/anna/taxes", "/home/anna/taxes"], 0] : [[], 2]));
  // while a question covers the page
  expect(press({ control: true, key: "v" }, true)).toBe(false);
});
