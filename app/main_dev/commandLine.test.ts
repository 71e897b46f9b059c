/*
 * Feeds option texts through the real parser and checks what comes out: the first conflict, the
 * options for the page, or the application's own words.
 */
import { expect, it } from "vitest";
import { findConflict, getCliOptions, getOwnArguments, parseCommandLine } from "./commandLine.ts";

/**
 * Splitting an empty text gives one empty word, which the filter removes.
 */
const parse = (text: string) => parseCommandLine(text.split(" ").filter(Boolean));
const allRpc = "--rpcuser=u --rpcpass=p --rpccert=/c --rpcconnect=node:9109";

// The first row breaks several rules and shows that their order decides. An empty `--spvconnect=`
// still counts as given, because it is compared with undefined, while an empty `--rpcuser=` is
// falsy and doesn't.
it.each([
  { text: "--testnet --mainnet --spv --advanced", conflict: "Cannot use both --testnet and --mainnet." },
  { text: "--spvconnect=", conflict: "Launch with the --spv option in order to use --spvconnect" },
  { text: "--spv --advanced", conflict: "Cannot use SPV mode and advanced daemon mode at the same time" },
  { text: "--rpcuser=u", conflict: "Use --advanced to connect to a tavd instance manually via PRC" },
  { text: "--advanced --rpcuser=u --rpcpass=p", conflict: expect.stringMatching(/^Missing RPC connection params\./) },
  { text: "--rpcuser=", conflict: undefined },
  { text: `--advanced ${allRpc}`, conflict: undefined },
])("the options '$text' give the conflict $conflict", ({ text, conflict }) => {
  expect(findConflict(parse(text))).toEqual(conflict);
});

it.each([
  { text: "", options: { rpcPresent: false } },
  {
    text: "--testnet --spv --spvconnect=a,b,",
    options: { network: "testnet", spvMode: true, spvConnect: ["a", "b", ""] },
  },
  { text: "--mainnet --rpcuser=", options: { network: "mainnet", rpcUser: "" } },
  {
    text: `--advanced ${allRpc}`,
    options: {
      daemonStartAdvanced: true,
      rpcUser: "u",
      rpcPass: "p",
      rpcCert: "/c",
      rpcHost: "node",
      rpcPort: "9109",
      rpcPresent: true,
    },
  },
  { text: "--rpcconnect=node", options: { rpcHost: "node" } },
])("the options '$text' are passed to the page as $options", ({ text, options }) => {
  // Rows state `rpcPresent` only where it matters; it is true only when all four RPC options have
  // a value.
  expect(getCliOptions(parse(text))).toEqual({ rpcPresent: false, ...options });
});

it("accepts a host with at most one port", () => {
  // The third part makes the whole result undefined, not just the host.
  expect(getCliOptions(parse("--rpcconnect=node:1:2"))).toBeUndefined();
});

// One word is dropped when packaged, otherwise two, or else everything up to `--`: at index 3, the
// slice starts at 4.
it.each([
  { words: ["quelmont", "--testnet"], isPackaged: true },
  { words: ["node", "build/app", "--testnet"], isPackaged: false },
  { words: ["electron", "--for-electron=1", "build/app", "--", "--testnet"], isPackaged: false },
])("takes its own arguments out of $words", ({ words, isPackaged }) => {
  expect(getOwnArguments(words, isPackaged)).toEqual(["--testnet"]);
});
