/** For the errors of a page, or of its bridge, that would only show in the developer tools. */
import { errorReport } from "./errors.ts";

export const onUncaughtError = (handle: (what: string, error: unknown) => void): void => {
  addEventListener("error", ({ error, message }) => handle("Uncaught error", error ?? message));
  addEventListener("unhandledrejection", ({ reason }) => handle("Unhandled rejection", reason));
};

/** What is written with `console.error`, in one line. It still reaches the console, too. */
export const onConsoleError = (handle: (text: string) => void): void => {
  const print = console.error;
  console.error = (...args: unknown[]) => {
    print(...args);
    handle(`Console: ${args.map((arg) => errorReport(arg)).join(" ")}`);
  };
};
