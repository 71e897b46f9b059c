/** The global state of the shell; `main.ts` sets it before the application's first line runs. */
import type { Browser } from "./browser.ts";
import type { PageServer } from "./server.ts";

export type ShellState = {
  browser: Browser;
  server: PageServer;
  /** The application's folder, which `app.getAppPath()` returns. */
  folder: string;
  name: string;
  version: string;
};

let state: ShellState | undefined;

export const setState = (filled: ShellState): void => {
  state = filled;
};

export const shellState = (): ShellState => {
  if (!state) throw new Error("The desktop shell hasn't started yet.");
  return state;
};

/** An event whose default action a listener can prevent. */
export const preventable = <T extends object>(fields: T = {} as T) => ({
  defaultPrevented: false,
  ...fields,
  preventDefault() {
    this.defaultPrevented = true;
  },
});
