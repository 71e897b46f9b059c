/** A wallet's stored data. Its transactions are not stored, but read from the chain again. */
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import type { Sealed } from "#simnet/daemon/secrets.ts";

/** 0 for receiving addresses, 1 for change. */
export type BranchNumber = 0 | 1;

export type AccountRecord = {
  number: number;
  name: string;
  /** The extended public key. */
  publicKey: string;
  /** The extended private key, encrypted with the account's own passphrase if it has one. */
  secret?: Sealed;
  /** The index of the next new address, by branch. */
  next: [number, number];
  /** The public keys derived so far, by branch, in one hexadecimal text: a cache, since deriving them is slow. */
  keys: [string, string];
};

export type ImportedKey = { publicKey: string; secret: Sealed };

export type WalletRecord = {
  /** Encrypted with the private passphrase. Missing in a watching-only wallet. */
  seed?: Sealed;
  /** A known value encrypted with the public passphrase, if there is one. */
  publicCheck?: Sealed;
  accounts: AccountRecord[];
  imported: ImportedKey[];
  /** The height of the wallet's newest block. */
  height: number;
  /** Choices by agenda, for all tickets and for single ones. */
  choices: Record<string, string>;
  ticketChoices: Record<string, Record<string, string>>;
  /** Keyed by the treasury key or the transaction's hash; for a single ticket, its hash is appended. */
  treasuryPolicies: Record<string, string>;
  tspendPolicies: Record<string, string>;
};

/** Returns undefined when there is no such file. */
export const readRecord = (file: string): WalletRecord | undefined => {
  try {
    return JSON.parse(readFileSync(file, "utf8"));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return undefined;
    throw error;
  }
};

export const writeRecord = (file: string, record: WalletRecord): void => {
  mkdirSync(dirname(file), { recursive: true });
  const draft = `${file}.new`;
  writeFileSync(draft, JSON.stringify(record), { mode: 0o600 });
  renameSync(draft, file);
};
