/** Parses the command line. */
import minimist from "minimist";
import type { CliOptions } from "#app/constants/channels.ts";
import {
  BOTH_CONNECTION_ERR_MESSAGE,
  RPC_MISSING_OPTIONS,
  RPC_WITHOUT_ADVANCED_MODE,
  SPV_CONNECT_WITHOUT_SPV,
  SPV_WITH_ADVANCED_MODE,
} from "#app/constants/messages.ts";
import { MAINNET, OPTIONS, TESTNET } from "#app/constants/quelmont.ts";
import { isPlainString } from "#app/helpers/strings.ts";

export type CommandLine = minimist.ParsedArgs;

/**
 * The application's part of the command line. When it isn't packaged, its folder comes first, and `scripts/start.mjs`
 * puts `--` between Electron's own options and ours.
 */
export const getOwnArguments = (words: string[], isPackaged: boolean): string[] => {
  if (isPackaged) return words.slice(1);
  const end = words.indexOf("--");
  return words.slice(end > 0 ? end + 1 : 2);
};

export const parseCommandLine = (words: string[]): CommandLine => minimist(words, OPTIONS);

const rpcOptions = ["rpcuser", "rpcpass", "rpccert", "rpcconnect"];

const countRpcOptions = (line: CommandLine): number => rpcOptions.filter((option) => line[option]).length;

/** Returns an error text for options that exclude each other. */
export const findConflict = (line: CommandLine): string | undefined => {
  const rpcOptionsCount = countRpcOptions(line);
  if (line.testnet && line.mainnet) return BOTH_CONNECTION_ERR_MESSAGE;
  if (line.spvconnect !== undefined && !line.spv) return SPV_CONNECT_WITHOUT_SPV;
  if (line.spv && line.advanced) return SPV_WITH_ADVANCED_MODE;
  if (!line.advanced && rpcOptionsCount > 0) return RPC_WITHOUT_ADVANCED_MODE;
  if (rpcOptionsCount > 0 && rpcOptionsCount < rpcOptions.length) return RPC_MISSING_OPTIONS;
};

/** The options for the page; undefined when `--rpcconnect` is not a host with at most one port. */
export const getCliOptions = (line: CommandLine): CliOptions | undefined => {
  const { testnet, mainnet, advanced, spv, spvconnect, rpcuser, rpcpass, rpccert, rpcconnect } = line;
  const options: CliOptions = { rpcPresent: countRpcOptions(line) === rpcOptions.length };
  if (testnet || mainnet) options.network = testnet ? TESTNET : MAINNET;
  if (advanced) options.daemonStartAdvanced = true;
  if (spv) options.spvMode = true;
  if (isPlainString(spvconnect)) options.spvConnect = spvconnect.split(",");
  if (isPlainString(rpcuser)) options.rpcUser = rpcuser;
  if (isPlainString(rpcpass)) options.rpcPass = rpcpass;
  if (isPlainString(rpccert)) options.rpcCert = rpccert;
  if (isPlainString(rpcconnect)) {
    const [host, port, ...more] = rpcconnect.split(":");
    if (more.length > 0) return undefined;
    options.rpcHost = host;
    if (port !== undefined) options.rpcPort = port;
  }
  return options;
};
