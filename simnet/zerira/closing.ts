/** The transactions that pay out the coins of a channel. */

import type { ChainParams } from "#app/constants/tavrel.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { transactionHash } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import { addressScript, draft, feeOf, input, output, payToKey, serialize } from "#simnet/chain/build.ts";
import { hash160, publicKeyOf, signatureHashes, signInput } from "#simnet/chain/keys.ts";
import type { Channel, Closing } from "./channelBalances.ts";
import { DUST, remoteOf, splitPoint } from "./channelState.ts";
import type { LightningNode } from "./node.ts";
import { findPeer } from "./peers.ts";

type Signed = { hash: string; raw: string };

/**
 * Both sides of a channel sign its transactions with the same key, which the node can derive again from the channel's
 * `keyName`.
 */
export const fundingScript = (node: LightningNode, keyName: string): Uint8Array =>
  payToKey(hash160(publicKeyOf(node.derive(keyName))));

/** The script that holds the node's balance until the time lock ends. */
const lockedScript = (node: LightningNode, { keyName }: Channel): Uint8Array =>
  payToKey(hash160(publicKeyOf(node.derive(`${keyName} locked`))));

const spend = (
  spent: { hash: string; index: number; value: number },
  script: Uint8Array,
  key: Uint8Array,
  outputs: { value: number; script: Uint8Array }[],
): Signed => {
  const transaction = draft(
    [input(spent)],
    outputs.map(({ value, script }) => output(value, script)),
  );
  transaction.inputs[0].sigScript = signInput(signatureHashes(transaction)(0, script), key);
  return { hash: transactionHash(transaction), raw: rawToHex(serialize(transaction)) };
};

/**
 * Pays out both sides. The node's balance goes to the address or, if the node closes alone, to the time-locked script.
 */
export const closeTransaction = (
  node: LightningNode,
  channel: Channel,
  by: Closing["by"],
  { address, params }: { address: string; params: ChainParams },
): Signed => {
  const { keyName, point, capacity, local, peer } = channel;
  const own = by === "node" ? lockedScript(node, channel) : addressScript(address, params);
  const parts = [
    { value: local, script: own },
    {
      value: remoteOf(channel),
      script: payToKey(hash160(publicKeyOf(required(findPeer(peer), "peer of the channel").secret))),
    },
  ];
  return spend(
    { ...splitPoint(point), value: capacity },
    fundingScript(node, keyName),
    node.derive(keyName),
    parts.filter(({ value }) => value >= DUST),
  );
};

/** The fees for a transaction with two outputs, and with one. */
export const COMMIT_FEE = feeOf(300);
const SWEEP_FEE = feeOf(250);

/** Pays the node's balance to its account, after the time lock has ended. */
export const sweepTransaction = (
  node: LightningNode,
  channel: Channel & { closing: Closing },
  { address, params }: { address: string; params: ChainParams },
): Signed =>
  spend(
    { hash: channel.closing.hash, index: 0, value: channel.local },
    lockedScript(node, channel),
    node.derive(`${channel.keyName} locked`),
    [{ value: channel.local - SWEEP_FEE, script: addressScript(address, params) }],
  );
