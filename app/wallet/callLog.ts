/**
 * Writes calls to the application's log: the name and arguments, then the result or the error.
 *
 * Calls whose arguments or results contain a passphrase, a password, a key or credentials are wrapped with options that
 * omit them. Their errors are still logged, unless the daemon may repeat the secret in it (`noErrorText`).
 */

import { errorReport, hideErrorText } from "#app/helpers/errors.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { LogOptions } from "./surface/application.ts";

type Call<Args extends unknown[], Result> = (...args: Args) => Promise<Result>;

/** Escapes everything but printable ASCII, so that a text cannot start a new line in the log. */
export const escapeLogText = (text: string): string =>
  text.replace(/[^ -~]/g, (character) => `\\u{${character.charCodeAt(0).toString(16)}}`);

const formatValue = (value: unknown): string => {
  if (value === undefined) return "[undefined]";
  if (value === null || typeof value === "string" || typeof value === "number") return String(value);
  return JSON.stringify(value);
};

const formatValues = (prefix: string, values: unknown[]) => `${prefix} ${values.map(formatValue).join(" ")}`;

export const logOptionNoArgs = (options?: LogOptions): LogOptions => ({ ...options, noArguments: true });
export const logOptionNoResponseData = (options?: LogOptions): LogOptions => ({ ...options, noResponseData: true });

export type CallLog = ReturnType<typeof createCallLog>;

export const createCallLog = ({ notify }: Pick<MainProcess, "notify">) => {
  const log = (level: string, text: string) => notify("main-log", level, escapeLogText(text));

  const withLog =
    <Args extends unknown[], Result>(call: Call<Args, Result>, name: string, options?: LogOptions) =>
    async (...args: Args): Promise<Result> => {
      log("info", options?.noArguments ? name : formatValues(name, args));
      try {
        const result = await call(...args);
        if (result === undefined) log("debug", `${name} returned without data`);
        else if (options?.noResponseData) log("debug", `${name} returned [response data omitted]`);
        else log("debug", formatValues(`${name} returned `, [result]));
        return result;
      } catch (error) {
        if (options?.noErrorText) hideErrorText(error);
        log("error", `${name} errored  ${errorReport(error)}`);
        throw error;
      }
    };

  return {
    log,
    withLog,
    withLogNoArgs: <Args extends unknown[], Result>(call: Call<Args, Result>, name: string, options?: LogOptions) =>
      withLog(call, name, logOptionNoArgs(options)),
    withLogNoResponseData: <Args extends unknown[], Result>(
      call: Call<Args, Result>,
      name: string,
      options?: LogOptions,
    ) => withLog(call, name, logOptionNoResponseData(options)),
    withLogNoData: <Args extends unknown[], Result>(call: Call<Args, Result>, name: string, options?: LogOptions) =>
      withLog(call, name, logOptionNoArgs(logOptionNoResponseData(options))),
  };
};
