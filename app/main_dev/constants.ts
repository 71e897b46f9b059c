/** The texts of `--version` and `--help`. */
import { productName, version } from "../../package.json";

/**
 * Also the first line of the help text below.
 */
export const VERSION_MESSAGE = `${productName} version ${version}`;

/**
 * `padEnd` never shortens: an option of 19 characters or more would touch its description.
 * `--spvconnect` has 12, so it gets 7 spaces, and after the indent of two its description starts
 * in column 22, like the others.
 */
const optionLines = [
  ["--help -h", "Show help and exit."],
  ["--version -v", "Show version and exit."],
  ["--debug -d", "Debug daemon/wallet messages."],
  ["--testnet", "Connect to testnet."],
  ["--mainnet", "Connect to mainnet."],
  ["--advanced", "Start in advanced daemon mode."],
  ["--spv", "Start in SPV mode (cannot be used at the same time as advanced daemon mode)."],
  [
    "--spvconnect",
    "Specify direct peer for SPV connection in 'host:port' or 'host' format (latter uses the default SPV port). Supports comma-separated list of peers. Always use with --spv.",
  ],
  ["--rpcuser", "Specify RPC username for advanced daemon mode connection"],
  ["--rpcpass", "Specify RPC password"],
  ["--rpccert", "Specify RPC Certificate"],
  [
    "--rpcconnect",
    "Specify RPC connection in 'host:port' or 'host' format (latter uses the default RPC port). Note that different ports are used for RPC and SPV connections.",
  ],
  ["--extrawalletargs", "Pass extra arguments to tavwallet."],
  ["--custombinpath", "Custom path for vava/vavidurid/tavctl/trezord-go binaries."],
].map(([option, description]) => `  ${option.padEnd(19)}${description}`);

/**
 * The last, empty entry makes the text end with a line break. `constants.test.ts` relies on
 * exactly five lines before the first option.
 */
export const USAGE_MESSAGE = [
  VERSION_MESSAGE,
  "Usage",
  `  $ ${productName} [OPTIONS]`,
  "",
  "Options",
  ...optionLines,
  "",
].join("\n");
