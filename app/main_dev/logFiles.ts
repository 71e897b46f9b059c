/*
 * Reads the end of two log files, the application's and the exchange's, for display; a failed read
 * is logged and gives null instead of a rejection.
 */
import path from "node:path";
import { MAX_LOG_LENGTH } from "#app/constants/quelmont.ts";
import { readFileBackward } from "#app/helpers/files.ts";
import { getLogFileName, logError } from "./logging.ts";
import { isWalletPath } from "./paths.ts";
import { requireWalletPath } from "./walletDirectories.ts";

const readLog = (file: string): Promise<string | null> =>
  new Promise((resolve) => {
    readFileBackward(file, MAX_LOG_LENGTH, (error, tail) => {
      if (error) logError("Error reading log", error);
      resolve(tail ? tail.toString() : null);
    });
  });

/** The end of the application's own log, or null when it can't be read. */
export const getQuelmontLogs = (): Promise<string | null> => readLog(getLogFileName());

export const getDexLogs = async (walletPath: string): Promise<string | null> => {
  // The caller doesn't name the network: a path that is no mainnet wallet is checked as a testnet
  // one before it becomes part of a file name.
  const testnet = !isWalletPath(false, walletPath);
  requireWalletPath(testnet, walletPath);
  return readLog(path.join(walletPath, "tradec", "logs", "tradec.log"));
};
