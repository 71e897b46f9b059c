/** What one run of the shell has once only; `main.ts` fills it in before the application's first line runs. */
import type { Browser } from "./browser.ts";
import type { PageServer } from "./server.ts";

export type ShellState = {
  browser: Browser;
  server: PageServer;
  /** The application's folder, as `app.getAppPath()` answers it. */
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

/** An event whose usual consequence a listener may prevent. */
export const preventable = <T extends object>(fields: T = {} as T) => ({
  defaultPrevented: false,
  ...fields,
  preventDefault() {
    this.defaultPrevented = true;
  },
});
