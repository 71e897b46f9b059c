/** Sends payments over the channels: from a wallet or a peer to the creator of the payment request. */

import { sha256 } from "@noble/hashes/sha2.js";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import type { Network } from "#simnet/chain/client.ts";
import type { Change, Channel, ChannelBalances } from "./channelBalances.ts";
import { edgesOf, findRoute, type Hop, inCoins } from "./graph.ts";
import { hasExpired, type PaymentRequest } from "./paymentRequest.ts";
import { findPeer, preimageOf } from "./peers.ts";

/**
 * Checks a payment request, finds a route and books the payment in the shared notes in one step.
 * `pay` does all of this within the plan that it gives to `ChannelBalances.change`: it settles the
 * amount, gets the preimage from the payee's side, searches the route, and lists the changed
 * records. A refusal is thrown out of the plan, before a change is asked for. Only wallets'
 * channels change their balances; channels between peers have none.
 */
export type PaymentResult = { preimage: string; route: Hop[]; time: number };

/** The reason why a payment can't be made. Nothing has changed in this case. */
export class PaymentRefused extends Error {}

const refuse = (reason: string): never => {
  throw new PaymentRefused(reason);
};

/** The amount from the payer to the payee, without fees. */
export const amountOf = ({ atoms }: Pick<PaymentRequest, "atoms">, chosen: number): number => {
  // Zero stands for "not chosen". A request for 500 accepts 0 or 500 and refuses 600; a request
  // for 0 takes the 600.
  if (atoms > 0 && chosen > 0 && chosen !== atoms) refuse("the amount is set by the payment request");
  const amount = atoms || chosen;
  if (!Number.isSafeInteger(amount) || amount <= 0) refuse("the payment request names no amount, and none was given");
  return amount;
};

/** Returns the preimage that proves the payment. Rejects a request that its payee doesn't know or has canceled. */
const collect = (request: PaymentRequest, channelBalances: ChannelBalances): string => {
  const { destination, paymentHash, paymentAddress } = request;
  const peer = findPeer(destination);
  if (peer) {
    // A peer keeps no list of its requests, so the preimage is derived again, and only a matching
    // hash shows that the request is the peer's.
    const preimage = preimageOf(peer, paymentAddress);
    if (rawToHex(sha256(preimage)) !== paymentHash) refuse("the payee doesn't know this payment request");
    return rawToHex(preimage);
  }
  const invoice = channelBalances.find("invoice", paymentHash);
  // The `return` is needed for the compiler, which otherwise still takes `invoice` as possibly
  // undefined below.
  if (invoice?.node !== destination) return refuse("the payee doesn't know this payment request");
  if (invoice.state === "canceled") refuse("the payee has canceled the invoice");
  return invoice.preimage;
};

/**
 * Content is replaced as a whole, so the old fields are copied. The count goes up by one with each
 * change.
 */
const changedChannel = (channel: Channel, change: Partial<Channel>): Change => [
  "channel",
  channel.point,
  { ...channel, ...change, updates: channel.updates + 1 },
];

/** Pays immediately, or rejects with `PaymentRefused`. */
export const pay = async (
  { chain }: Network,
  channelBalances: ChannelBalances,
  { from, request, atoms: chosen }: { from: string; request: PaymentRequest; atoms: number },
): Promise<PaymentResult> => {
  const { destination, paymentHash } = request;
  const time = Math.floor(Date.now() / 1000);
  let result: PaymentResult | undefined;
  // The plan can run several times, so it reads balances afresh and only assigns `result`; the
  // last run counts.
  await channelBalances.change(() => {
    if (destination === from) refuse("a node can't pay itself");
    const atoms = amountOf(request, chosen);
    // The note is found by hash alone, so a payment by another node blocks this one too.
    if (channelBalances.find("payment", paymentHash)) refuse("the invoice is already paid");
    if (hasExpired(request)) refuse("the invoice has expired");
    const preimage = collect(request, channelBalances);
    const route =
      findRoute(edgesOf(chain, channelBalances), chain, { from, to: destination, atoms }) ??
      refuse(`unable to find a path to the destination that carries ${inCoins(atoms)}`);
    result = { preimage, route, time };

    const changes: Change[] = [["payment", paymentHash, { node: from, preimage, time }]];
    const [first, last] = [route[0], route[route.length - 1]];
    const paying = first.edge.channel;
    if (paying?.node === from) {
      // The first hop's amount includes the fees. For 1,000,000 atoms through one peer, the fee is
      // 1 + 100, so the payer loses 1,000,101 and the payee gains 1,000,000.
      changes.push(changedChannel(paying, { local: paying.local - first.atoms, sent: paying.sent + first.atoms }));
    }
    const receiving = last.edge.channel;
    const invoice = channelBalances.find("invoice", paymentHash);
    if (receiving?.node === destination && invoice) {
      changes.push(changedChannel(receiving, { local: receiving.local + atoms, received: receiving.received + atoms }));
      // Takes the count from before this change, so two payments over one channel get different
      // indexes.
      const payment = { atoms, time, height: chain.tip.height, chanId: last.edge.id, index: receiving.updates };
      changes.push(["invoice", paymentHash, { ...invoice, state: "settled", payment }]);
    }
    return changes;
  });
  return required(result, "outcome of the payment");
};
