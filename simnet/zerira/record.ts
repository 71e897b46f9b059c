/** What a node keeps on disk: what only it knows. Balances lie in the ledger, coins in the chain. */
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import type { Outpoint } from "#simnet/chain/transactions.ts";
import type { PaymentRequest } from "./paymentRequest.ts";

/** One step of a payment: the channel, the node it leads to, what arrives there and what that node keeps of it. */
export type HopRecord = { chanId: string; capacity: number; to: string; atoms: number; fee: number };

export type OwnInvoice = Omit<PaymentRequest, "destination"> & { text: string };

export type OwnPayment = {
  text: string;
  paymentHash: string;
  atoms: number;
  /** Milliseconds since 1970. */
  begunAt: number;
  state: "in flight" | "succeeded" | "failed";
  preimage?: string;
  hops?: HopRecord[];
};

export type NodeRecord = {
  /** In the order in which they were opened. */
  channels: Outpoint[];
  invoices: OwnInvoice[];
  payments: OwnPayment[];
  towers: { key: string; addresses: string[] }[];
};

/** A node that was never there before has an empty record. */
export const readRecord = (file: string): NodeRecord => {
  try {
    return JSON.parse(readFileSync(file, "utf8"));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
    return { channels: [], invoices: [], payments: [], towers: [] };
  }
};

/** Replaces a file in one step, readable by its owner only. */
export const replaceFile = (file: string, content: string | Uint8Array): void => {
  mkdirSync(dirname(file), { recursive: true });
  const draft = `${file}.new`;
  writeFileSync(draft, content, { mode: 0o600 });
  renameSync(draft, file);
};
