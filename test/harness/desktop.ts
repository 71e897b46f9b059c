/**
 * What surrounds the application's pages and isn't part of them: the window, its menu, the message boxes and file
 * dialogs. Electron loads `electronDesktop.cjs` before the application, which answers for them in the main process.
 */
import { connect } from "node:net";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import type Electron from "electron";
import { makeInspectableElectron } from "./electron.ts";
import { until } from "./waiting.ts";

type Box = { text: string; buttons: string[] };
type Size = { width: number; height: number };

const socketOf = (home: string, run: string) => join(home, `${run.slice(0, 8)}.socket`);

/** Lets a test control the application's desktop. Returns the application's environment for that. */
export const prepareDesktop = async (home: string, run: string) => ({
  ...(await makeInspectableElectron(join(home, "bin"), "--require", join(import.meta.dirname, "electronDesktop.cjs"))),
  QUELMONT_DESKTOP: socketOf(home, run),
});

export const controlDesktop = (home: string, run: string) => {
  const send = async <Answer = void>(command: string, argument?: unknown): Promise<Answer> => {
    const socket = connect(socketOf(home, run));
    socket.end(JSON.stringify({ command, argument }));
    const { answer, error } = JSON.parse(await text(socket));
    if (error) throw new Error(error);
    return answer;
  };
  /**
   * Runs a function in the main process, which can use nothing outside itself. Unlike Playwright, this neither counts as a
   * click nor gives a page the focus.
   */
  const evaluate = <Answer, Argument = undefined>(
    work: (electron: typeof Electron, argument: Argument) => Answer | Promise<Answer>,
    argument?: Argument,
  ): Promise<Answer> => send("evaluate", { code: String(work), argument });
  const box = () => send<Box | undefined>("box");
  return {
    /** The id of Electron's main process; the test started the program that starts it. */
    process: () => send<number>("process"),
    /**
     * Presses a key like "Control+W" in the window with this title, once it has the focus. Unlike Playwright's, the key
     * reaches the menu, too.
     */
    press: (title: string, key: string) =>
      until(`the focus of the window ${title}`, () => {
        const press = ({ BrowserWindow }: typeof Electron, [title, ...names]: string[]) => {
          const window = BrowserWindow.getFocusedWindow();
          if (window?.getTitle() !== title) return undefined;
          const [keyCode = "", ...modifiers] = names.reverse();
          for (const type of ["keyDown", "keyUp"] as const)
            window.webContents.sendInputEvent({
              type,
              keyCode,
              modifiers: modifiers as Electron.InputEvent["modifiers"],
            });
          return true;
        };
        return evaluate(press, [title, ...key.split("+")]);
      }),
    /** Returns to the wallet window from another one: only there can a question appear. */
    focus: () => send("focus"),
    title: async () => (await send<string | undefined>("title")) ?? "",
    resize: (size: Size) => send("resize", size),
    /** Closes the window with its close button, which the application may refuse. */
    close: () => send("close"),
    /** Clicks an item of the application menu, given by the titles or positions on the way to it. Returns its title. */
    chooseMenu: (...path: (string | number)[]) =>
      until(`the menu ${path.join(", ")}`, () => send<string | undefined>("chooseMenu", path)),
    /** The message box or file dialog that is shown now. */
    box,
    /** Clicks a button of the box, or chooses a file in it. */
    answerBox: async (choice: { button: string } | { path: string }) => {
      const { buttons } = await until("a box", box);
      if ("path" in choice) return send("answerBox", { button: buttons.length - 1, path: choice.path });
      const button = buttons.indexOf(choice.button);
      if (button < 0) throw new Error(`The box has only the buttons ${buttons}`);
      return send("answerBox", { button });
    },
    evaluate,
    /** Where the confirmation view lies in the window, if it is shown. */
    viewPlace: () => send<Size | undefined>("viewPlace"),
  };
};
