/**
 * The simulated device's stored data, and the behaviour of its owner. Both are in one file, so that they are kept when
 * the bridge program restarts.
 */
import { randomBytes } from "node:crypto";
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { generateMnemonic } from "@scure/bip39";
import { wordlist } from "@scure/bip39/wordlists/english.js";
import { networkDirectory } from "#simnet/chain/client.ts";
import { type Sealed, seal } from "#simnet/daemon/secrets.ts";

export type Model = "1" | "T";

export type Memory = {
  id: string;
  model: Model;
  version: [major: number, minor: number, patch: number];
  label: string;
  /** The recovery words, encrypted with the PIN, or with an empty text if there is none. */
  words?: Sealed;
  hasPin: boolean;
  usesPassphrase: boolean;
  passphraseOnDevice: boolean;
  needsBackup: boolean;
  hasUnfinishedBackup: boolean;
  /** The size of the home screen in bytes; 0 for the default one. */
  homeScreenSize: number;

  isPluggedIn: boolean;
  isInBootloader: boolean;
  /** How the owner answers when the device asks for a button. */
  buttons: "confirm" | "refuse" | "wait";
  /** The owner's input on the device itself. */
  typedPassphrase: string;
};

export const newId = (): string => randomBytes(12).toString("hex").toUpperCase();

export const sealWords = (words: string, pin: string): Sealed => seal(Buffer.from(words), Buffer.from(pin));

export const WIPED = {
  label: "",
  words: undefined,
  hasPin: false,
  usesPassphrase: false,
  passphraseOnDevice: false,
  needsBackup: false,
  hasUnfinishedBackup: false,
  homeScreenSize: 0,
};

/** A device that is set up with a random seed. */
const newDevice = (): Memory => ({
  ...WIPED,
  id: newId(),
  model: "T",
  version: [2, 6, 0],
  label: "My Trezor",
  words: sealWords(generateMnemonic(wordlist, 256), ""),
  isPluggedIn: true,
  isInBootloader: false,
  buttons: "confirm",
  typedPassphrase: "",
});

const fileIn = (directory: string): string => join(directory, "trezor.json");

export const readMemory = (directory = networkDirectory()): Memory => {
  try {
    return JSON.parse(readFileSync(fileIn(directory), "utf8"));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
    const memory = newDevice();
    writeMemory(memory, directory);
    return memory;
  }
};

export const writeMemory = (memory: Memory, directory = networkDirectory()): void => {
  const file = fileIn(directory);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.new`, JSON.stringify(memory, undefined, 2), { mode: 0o600 });
  renameSync(`${file}.new`, file);
};
