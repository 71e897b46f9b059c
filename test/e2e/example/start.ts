/** The small application in this folder, which uses the desktop shell in every way that Quelmont does. */
import type { Frame } from "playwright-core";
import { startApplication } from "../../harness/application.ts";

/** How it is started; with a folder of daemons named, none is started for it. */
export const settings = { folder: import.meta.dirname, args: ["--custombinpath=none"] };

export const start = async (...args: string[]) => {
  const example = await startApplication({ ...settings, args: [...settings.args, ...args] });
  return { example, page: await example.page(/index\.html/) };
};

/** What its main process has noted. */
export const seen = (page: Frame): Promise<string[]> => page.evaluate('bridge.invoke("seen")');
