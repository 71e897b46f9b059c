/** Starts the small application in this folder, which uses all functions of the desktop shell that Quelmont uses. */
import type { Frame } from "playwright-core";
import { startApplication } from "../../harness/application.ts";

/** The command for starting it; with `--custombinpath`, no local network is started for it. */
export const settings = { folder: import.meta.dirname, args: ["--custombinpath=none"] };

export const start = async (...args: string[]) => {
  const example = await startApplication({ ...settings, args: [...settings.args, ...args] });
  return { example, page: await example.page(/index\.html/) };
};

/** The events that its main process has recorded. */
export const seen = (page: Frame): Promise<string[]> => page.evaluate('bridge.invoke("seen")');
