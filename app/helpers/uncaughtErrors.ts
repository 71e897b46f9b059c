/** Passes on the errors of a page or its bridge that would otherwise only show in the developer tools. */
import { errorReport } from "./errors.ts";

export const onUncaughtError = (handle: (what: string, error: unknown) => void): void => {
  addEventListener("error", ({ error, message }) => {
    // no error: the browser continues with the remaining resizes in the next frame
    if (!message.startsWith("ResizeObserver loop")) handle("Uncaught error", error ?? message);
  });
  addEventListener("unhandledrejection", ({ reason }) => handle("Unhandled rejection", reason));
};

/** Passes on the arguments of `console.error` as one line. They are still written to the console, too. */
export const onConsoleError = (handle: (text: string) => void): void => {
  const print = console.error;
  console.error = (...args: unknown[]) => {
    print(...args);
    handle(`Console: ${args.map((arg) => errorReport(arg)).join(" ")}`);
  };
};
