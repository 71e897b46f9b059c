/** What a wallet keeps on disk. Its transactions are not among it: they are found in the chain again. */
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import type { Sealed } from "./secrets.ts";

/** 0 hands addresses out for others to pay to, 1 takes the wallet's own change. */
export type BranchNumber = 0 | 1;

export type AccountRecord = {
  number: number;
  name: string;
  /** The extended public key. */
  publicKey: string;
  /** The extended private key, under the account's own passphrase once it has one. */
  secret?: Sealed;
  /** The next address to hand out, by branch. */
  next: [number, number];
  /** The public keys derived so far, by branch, in one hexadecimal text: deriving them takes longest. */
  keys: [string, string];
};

export type ImportedKey = { publicKey: string; secret: Sealed };

export type WalletRecord = {
  /** Under the private passphrase. A wallet that only watches has none. */
  seed?: Sealed;
  /** Something under the public passphrase, if there is one. */
  publicCheck?: Sealed;
  accounts: AccountRecord[];
  imported: ImportedKey[];
  /** The last block that the wallet knows. */
  height: number;
  /** Choices by agenda, and those of single tickets. */
  choices: Record<string, string>;
  ticketChoices: Record<string, Record<string, string>>;
  /** By key or hash, and by those with a ticket's hash behind them. */
  treasuryPolicies: Record<string, string>;
  tspendPolicies: Record<string, string>;
};

/** Nothing when there is no such file. */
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
