/** The static channel backup: a list of the node's channels, so that their peers can be asked to close them. */
import { join } from "node:path";
import type { Outpoint } from "#simnet/chain/transactions.ts";
import { seal, unseal } from "#simnet/daemon/secrets.ts";
import { stateOf } from "./channelState.ts";
import type { LightningNode } from "./node.ts";
import { replaceFile } from "./record.ts";

/** The size of an encrypted backup without its content: salt, nonce and authentication tag. */
const EMPTY_SIZE = 44;

/** Channels that still contain coins. */
const backedUpPoints = (node: LightningNode): Outpoint[] =>
  node
    .channels()
    .filter((channel) => !["closed", "canceled"].includes(stateOf(channel, node.chain)))
    .map(({ point }) => point);

export const packBackup = (node: LightningNode): Uint8Array =>
  Buffer.from(seal(Buffer.from(JSON.stringify(backedUpPoints(node))), node.derive("backup")), "base64");

/** Throws for a backup of another node, or invalid bytes. */
export const unpackBackup = (node: LightningNode, bytes: Uint8Array): Outpoint[] => {
  const isLongEnough = bytes.length >= EMPTY_SIZE;
  const packed = isLongEnough && unseal(Buffer.from(bytes).toString("base64"), node.derive("backup"));
  if (!packed) throw new Error("unable to unpack chan backup: it was made by another node, or is damaged");
  return JSON.parse(packed.toString());
};

export const writeBackup = (node: LightningNode): void =>
  replaceFile(join(node.directory, "channel.backup"), packBackup(node));
