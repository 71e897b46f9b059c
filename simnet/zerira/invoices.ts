/** The node's own invoices. */
import { randomBytes } from "node:crypto";
import { status } from "@grpc/grpc-js";
import { sha256 } from "@noble/hashes/sha2.js";
import { MAX_TAV_AMOUNT } from "#app/constants/tavrel.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { Failure } from "#simnet/daemon/server.ts";
import type { LightningNode } from "./node.ts";
import { encodeRequest } from "./paymentRequest.ts";
import type { OwnInvoice } from "./record.ts";

/**
 * Creates and cancels the node's invoices, and turns changed notes into events for the node's
 * listeners. An invoice is kept in two places: the request text in the node's own record, and the
 * preimage, amount and state in the notes that nodes share, under the payment hash. Creation
 * writes the record first and the notes second. Cancelling changes only the notes, so an invoice's
 * state has to be read from there.
 */
const EXPIRY_SECONDS = 3600;
const LONGEST_MEMO = 639;

export const addInvoice = async (
  node: LightningNode,
  { description, atoms, expiry = EXPIRY_SECONDS }: { description: string; atoms: number; expiry?: number },
): Promise<OwnInvoice> => {
  const refuse = (reason: string) => new Failure(reason, status.INVALID_ARGUMENT);
  // Counted in UTF-8 bytes, not characters: a memo of 400 letters "ä" has 800 bytes and is
  // refused.
  if (Buffer.byteLength(description) > LONGEST_MEMO) throw refuse(`the memo is longer than ${LONGEST_MEMO} bytes`);
  // Zero passes, and leaves the amount to the payer.
  if (atoms < 0 || atoms > MAX_TAV_AMOUNT) throw refuse(`an invoice can't ask for ${atoms} atoms`);
  const preimage = randomBytes(32);
  const fields = {
    description,
    atoms,
    expiry,
    timestamp: Math.floor(Date.now() / 1000),
    paymentHash: rawToHex(sha256(preimage)),
    paymentAddress: rawToHex(randomBytes(32)),
  };
  const invoice = { ...fields, text: encodeRequest(fields, node.secret, node.network.name) };
  node.record.invoices.push(invoice);
  node.save();
  const { key, channelBalances } = node;
  await channelBalances.change(() => [
    ["invoice", fields.paymentHash, { node: key, preimage: rawToHex(preimage), atoms, state: "open" }],
  ]);
  return invoice;
};

export const cancelInvoice = async ({ key, channelBalances }: LightningNode, paymentHash: string): Promise<void> => {
  await channelBalances.change(() => {
    const invoice = channelBalances.find("invoice", paymentHash);
    // Checked inside the plan, which runs again when another change came first, so a payment
    // settled meanwhile isn't overwritten. Another node's invoice gets the same answer as an
    // unknown one.
    if (invoice?.node !== key) throw new Failure("unable to locate invoice", status.NOT_FOUND);
    if (invoice.state === "settled") throw new Failure("invoice already settled", status.FAILED_PRECONDITION);
    return [["invoice", paymentHash, { ...invoice, state: "canceled" }]];
  });
};

/** Reports every change of the node's invoices. Returns a function that stops it. */
export const followInvoices = (node: LightningNode): (() => void) =>
  node.network.follow((change) => {
    if (change.type !== "notes") return;
    for (const paymentHash of node.channelBalances.namesIn("invoice", change.keys)) {
      if (node.channelBalances.find("invoice", paymentHash)?.node === node.key)
        node.tell({ type: "invoice", paymentHash });
    }
  });
