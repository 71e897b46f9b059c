/** The system's clipboard, accessed through a document of this shell. */
import { allFrames } from "./frame.ts";
import { shellState } from "./state.ts";

const evaluate = async (expression: string): Promise<unknown> => {
  // Any frame that has a target will do, since the clipboard belongs to the system and not to a
  // page.
  const target = [...allFrames].find((frame) => frame.target)?.target;
  if (!target) throw new Error("The clipboard needs an open window.");
  await shellState().browser.send("Browser.grantPermissions", {
    permissions: ["clipboardReadWrite", "clipboardSanitizedWrite"],
  });
  // Chromium allows access to the clipboard only from the focused document
  await target.send("Emulation.setFocusEmulationEnabled", { enabled: true });
  try {
    // Waits for the expression's promise and returns its value itself rather than a reference to
    // an object in the page.
    const { result, exceptionDetails } = await target.send("Runtime.evaluate", {
      expression,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  } finally {
    // Also runs after a failure, so that the page doesn't go on believing it has the focus.
    await target.send("Emulation.setFocusEmulationEnabled", { enabled: false });
  }
};

export const readClipboard = async (): Promise<string> => String(await evaluate("navigator.clipboard.readText()"));

export const writeClipboard = async (text: string): Promise<void> => {
  // JSON turns the text into a string literal, so quotes and line breaks in it can't end the
  // expression early.
  await evaluate(`navigator.clipboard.writeText(${JSON.stringify(text)})`);
};
