/**
 * What surrounds the application's pages: the window, its menu, the message boxes and file dialogs. On Chromium the
 * desktop shell draws them in a document around the wallet page. On Electron, `electronDesktop.cjs` answers for them in
 * the main process.
 */
import { chmod, writeFile } from "node:fs/promises";
import { connect } from "node:net";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import type { Locator, Page } from "playwright-core";
import { clickOverPage, until } from "./waiting.ts";

export type Box = { text: string; buttons: string[] };
type Size = { width: number; height: number };

export type Desktop = {
  /** The id of the main process, if it isn't the one that the test started. */
  process: () => Promise<number | undefined>;
  title: () => Promise<string>;
  resize: (size: Size) => Promise<void>;
  /** Closes the window with its close button, which the application may refuse. */
  close: () => Promise<void>;
  /** Clicks an item of the application menu, given by the titles or positions on the way to it. Returns its title. */
  chooseMenu: (...path: (string | number)[]) => Promise<string>;
  /** Closes a menu that random keys may have opened. */
  closeMenu: () => Promise<void>;
  /** The message box or file dialog that is shown now. */
  box: () => Promise<Box | undefined>;
  /** Clicks a button of the box, or chooses a file in it. */
  answerBox: (choice: { button: string } | { path: string }) => Promise<void>;
  /** Where the confirmation view lies in the window, if it is shown. */
  viewPlace: () => Promise<Size | undefined>;
};

/** The folder of Electron's binary, if the tests run on it. `scripts/start.mjs` reads the same variable. */
export const electronFolder = process.env.ELECTRON_OVERRIDE_DIST_PATH;

const socketOf = (home: string, run: string) => join(home, `${run.slice(0, 8)}.socket`);

/** Puts an Electron that a test can control into a folder. Returns the environment with which it is used. */
export const prepareElectron = async (home: string, run: string): Promise<Record<string, string>> => {
  if (!electronFolder) return {};
  const program = join(home, "bin/electron");
  const controls = join(import.meta.dirname, "electronDesktop.cjs");
  const switches = `--remote-debugging-port=0 --require "${controls}"`;
  await writeFile(program, `#!/bin/sh\nexec "${join(electronFolder, "electron")}" ${switches} "$@"\n`);
  await chmod(program, 0o755);
  return { ELECTRON_OVERRIDE_DIST_PATH: join(home, "bin"), QUELMONT_DESKTOP: socketOf(home, run) };
};

export const electronDesktop = (home: string, run: string): Desktop => {
  const tell = async <Answer = void>(command: string, argument?: unknown): Promise<Answer> => {
    const socket = connect(socketOf(home, run));
    socket.end(JSON.stringify({ command, argument }));
    return JSON.parse(await text(socket)).answer;
  };
  const box = () => tell<Box | undefined>("box");
  return {
    process: () => tell("process"),
    title: async () => (await tell<string | undefined>("title")) ?? "",
    resize: (size) => tell("resize", size),
    close: () => tell("close"),
    chooseMenu: (...path) => until(`the menu ${path.join(", ")}`, () => tell<string | undefined>("chooseMenu", path)),
    closeMenu: async () => {},
    box,
    answerBox: async (choice) => {
      const { buttons } = await until("a box", box);
      if ("path" in choice) return tell("answerBox", { button: buttons.length - 1, path: choice.path });
      const button = buttons.indexOf(choice.button);
      if (button < 0) throw new Error(`The box has only the buttons ${buttons}`);
      return tell("answerBox", { button });
    },
    viewPlace: () => tell("viewPlace"),
  };
};

/** @param shell finds the document around the wallet page */
export const chromiumDesktop = (shell: () => Promise<Page>): Desktop => {
  const dialog = async (): Promise<Locator> => (await shell()).getByRole("dialog");
  return {
    process: async () => undefined,
    title: async () => (await shell()).title(),
    resize: async (size) => {
      const page = await shell();
      const session = await page.context().newCDPSession(page);
      const { windowId } = await session.send("Browser.getWindowForTarget");
      // the size of a full-screen window can't be changed
      await session.send("Browser.setWindowBounds", { windowId, bounds: { windowState: "normal" } });
      await session.send("Browser.setWindowBounds", { windowId, bounds: size });
      await session.detach();
    },
    close: async () => (await shell()).close({ runBeforeUnload: true }),
    chooseMenu: async (...path) => {
      const page = await shell();
      let name = "";
      for (const [depth, part] of path.entries()) {
        const items = depth === 0 ? page.getByRole("menuitem") : page.getByRole("menu").getByRole("menuitem");
        const item = typeof part === "number" ? items.nth(part) : page.getByRole("menuitem", { name: part });
        name = await item.innerText();
        await clickOverPage(item);
      }
      return name.split("\n")[0] ?? "";
    },
    // a click beside the menu: unlike Escape, that has no effect on the page when no menu is open
    closeMenu: async () =>
      (await shell()).evaluate(() => void document.querySelector(".shade")?.dispatchEvent(new MouseEvent("mousedown"))),
    box: async () => {
      const shown = await dialog();
      if ((await shown.count()) === 0) return undefined;
      return { text: await shown.innerText(), buttons: await shown.getByRole("button").allInnerTexts() };
    },
    answerBox: async (choice) => {
      const shown = await dialog();
      if ("button" in choice) return clickOverPage(shown.getByRole("button", { name: choice.button, exact: true }));
      // without the keyboard, because Chromium never confirms a key release if the page below is reloaded meanwhile
      await shown.getByLabel("Path").evaluate((field: HTMLInputElement, value) => {
        field.value = value;
      }, choice.path);
      return clickOverPage(shown.getByRole("button").last());
    },
    viewPlace: async () => {
      const view = (await shell()).locator("iframe.view:visible");
      if ((await view.count()) === 0) return undefined;
      return (await view.boundingBox()) ?? undefined;
    },
  };
};
