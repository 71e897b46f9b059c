/** A node's own stored data. Channel balances are in `ChannelBalances`, coins in the chain. */
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import type { Outpoint } from "#simnet/chain/transactions.ts";
import type { PaymentRequest } from "./paymentRequest.ts";

/** One hop of a payment: the channel, the next node, the amount that arrives there and that node's fee. */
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

/** Returns an empty record for a new node. */
export const readRecord = (file: string): NodeRecord => {
  try {
    return JSON.parse(readFileSync(file, "utf8"));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
    return { channels: [], invoices: [], payments: [], towers: [] };
  }
};

/** Replaces a file atomically, readable by its owner only. */
export const replaceFile = (file: string, content: string | Uint8Array): void => {
  mkdirSync(dirname(file), { recursive: true });
  const draft = `${file}.new`;
  writeFileSync(draft, content, { mode: 0o600 });
  renameSync(draft, file);
};
