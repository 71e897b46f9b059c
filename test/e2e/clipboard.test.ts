/** Uses the clipboard without Playwright, with which a page always seems to have the focus. */
import { expect, it } from "vitest";
import { REMOVE_FUNCTIONS } from "#app/helpers/removedFunctions.ts";
import { launchApplication } from "#test/harness/application.ts";
import { controlDesktop } from "#test/harness/desktop.ts";

// functions passed to `inPage` run in the page, where this exists
declare const field: HTMLInputElement;
/**
 * `write` supplies the text for a copy that has already begun, and `written` tells how that copy
 * ended, as "written" or as the text of the error.
 */
declare const late: { write: () => void; written: Promise<string> };

it("copies, cuts and pastes for the user, but not for a script while another program is used", async () => {
  const { home, run } = await launchApplication();
  const { evaluate } = controlDesktop(home, run);
  // The function travels as its source text, so it can use the page's globals but no variable of
  // the test around it.
  const inPage = <Answer>(script: () => Answer) =>
    evaluate(
      ({ BrowserWindow }, code): Promise<Answer> =>
        BrowserWindow.getAllWindows()[0].webContents.executeJavaScript(code),
      `(${script})()`,
    );
  const state = async () => [await inPage(() => field.value), await evaluate(({ clipboard }) => clipboard.readText())];
  const prepare = async () => {
    await evaluate(({ clipboard }) => clipboard.writeText("other"));
    await inPage(() => {
      field.value = "own";
      field.select();
    });
  };
  // While the page still loads, the script may fail. The error then becomes a text, which isn't
  // true, and the poll goes on.
  await expect.poll(() => inPage(() => document.querySelector("main") !== null).catch(String)).toBe(true);
  await inPage(() => document.body.insertAdjacentHTML("beforeend", '<input id="field">'));
  await expect.poll(() => inPage(() => document.hasFocus())).toBe(true);

  // Each pair is the field, then the clipboard, and starts from "own" and "other". Copying changes
  // only the clipboard, cutting also empties the field, and pasting replaces the selected text.
  const results = { copy: ["own", "own"], cut: ["", "own"], paste: ["other", "other"] };
  // The index joins each role to its key: 0 is copy and C, 1 is cut and X, 2 is paste and V.
  for (const [index, role] of (["copy", "cut", "paste"] as const).entries()) {
    await prepare();
    // like the menu
    await evaluate(({ BrowserWindow }, role) => BrowserWindow.getAllWindows()[0].webContents[role](), role);
    await expect.poll(state, { message: role }).toEqual(results[role]);
    // Without a fresh start, the result of the menu's command would still be there, and the check
    // of the key would pass even if the key did nothing.
    await prepare();
    await evaluate(
      ({ BrowserWindow }, keyCode) =>
        BrowserWindow.getAllWindows()[0].webContents.sendInputEvent({
          type: "keyDown",
          keyCode,
          modifiers: ["control"],
        }),
      "CXV"[index],
    );
    await expect.poll(state, { message: `Control+${"CXV"[index]}` }).toEqual(results[role]);
  }

  // The copy begins while the page has the focus, but its content is a promise that stays open
  // until `late.write` is called.
  await inPage(() => {
    let write = () => {};
    const text = new Promise<Blob>((resolve) => {
      write = () => resolve(new Blob(["evil"], { type: "text/plain" }));
    });
    const written = navigator.clipboard
      .write([new ClipboardItem({ "text/plain": text })])
      .then(() => "written", String);
    Object.assign(globalThis, { late: { write, written } });
  });
  await evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0].blur());
  // Only when the page knows that it lost the focus does the late write test the refusal.
  await expect.poll(() => inPage(() => document.hasFocus())).toBe(false);
  await prepare();
  const refusal = await inPage(() => {
    late.write();
    return late.written;
  });
  expect([refusal, ...(await state())]).toEqual([expect.stringContaining("NotAllowedError"), "own", "other"]);
  // In a frame, too, a script has no command that copies soon after a click, nor can it read a file whose path is pasted.
  const findFunctions = () => {
    const frame = document.body.appendChild(document.createElement("iframe"));
    // A new frame has its own `document`, `DataTransfer` and `File`, so a function removed from
    // the window alone would still be found there.
    return [window, frame.contentWindow as unknown as typeof window].map(({ document, DataTransfer, File }) => {
      const pasted = new DataTransfer();
      pasted.items.add(new File(["secret"], "diary.txt"));
      const [item] = pasted.items;
      return ["execCommand" in document, "getAsFile" in item, "webkitGetAsEntry" in item, "files" in pasted];
    });
  };
  const none = [false, false, false, false];
  expect(await inPage(findFunctions)).toEqual([none, none]);
  // as after a reload
  await evaluate(
    ({ BrowserWindow }, code) => BrowserWindow.getAllWindows()[0].webContents.executeJavaScript(`${code}; 1`),
    REMOVE_FUNCTIONS,
  );
});
