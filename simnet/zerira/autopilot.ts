/** Opens channels automatically, with up to a part of the account's coins. */
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { stateOf } from "./channelState.ts";
import { openChannel } from "./channels.ts";
import type { LightningNode } from "./node.ts";
import { PEERS } from "./peers.ts";

const PART = 0.6;
const SMALLEST = 0.2 * UNIT_DIVISOR;
const MOST_CHANNELS = 3;

/** Opens one channel at most: the next one can follow with the next block. */
const openNext = async (node: LightningNode): Promise<void> => {
  const channels = node.channels().filter((channel) => ["opening", "open"].includes(stateOf(channel, node.chain)));
  const committed = channels.reduce((sum, { capacity }) => sum + capacity, 0);
  const spendable = Number((await node.wallet.balance(1)).spendable);
  const atoms = Math.floor((PART * (spendable + committed) - committed) / (MOST_CHANNELS - channels.length));
  const peer = PEERS.find(
    ({ key, isOpen, leavesEarly }) => isOpen && !leavesEarly && channels.every((own) => own.peer !== key),
  );
  if (!peer || channels.length >= MOST_CHANNELS || atoms < SMALLEST) return;
  await openChannel(node, { peer: peer.key, atoms, pushed: 0 });
};

/** Runs with each new block while it is enabled. Returns a function that stops it. */
export const runAutopilot = (node: LightningNode): (() => void) => {
  let isBusy = false;
  return node.network.follow(async ({ type }) => {
    if (type !== "attached" || !node.isAutopilotActive || isBusy) return;
    isBusy = true;
    await openNext(node).catch((error: Error) => node.print("WRN", `Autopilot: ${error.message}`));
    isBusy = false;
  });
};
