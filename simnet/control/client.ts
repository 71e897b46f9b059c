/**
 * Controls the local network from a test or by hand: mines blocks, sends payments, removes blocks, and orders the next
 * calls and starts of its programs to fail. Amounts are in atoms.
 */
import { addressScript } from "#simnet/chain/build.ts";
import type { Order, RecordedCall, Settings } from "#simnet/chain/chain.ts";
import type { JoinOptions, Network } from "#simnet/chain/client.ts";
import { joinNetwork } from "#simnet/chain/client.ts";
import type { Filling } from "#simnet/chain/miner.ts";
import { ChannelBalances } from "#simnet/zerira/channelBalances.ts";
import { decodeRequest } from "#simnet/zerira/paymentRequest.ts";
import { pay } from "#simnet/zerira/payments.ts";
import { PEERS, requestOf } from "#simnet/zerira/peers.ts";

export type Target = Pick<Order, "program" | "call" | "instance">;

export type Control = {
  network: Network;
  /**
   * Mines blocks with all unmined transactions; returns the new height. The rewards are paid to the address, if there
   * is one.
   */
  mine(blocks?: number, rewardAddress?: string): Promise<number>;
  /** Returns the hash of the transaction, which is unmined. */
  pay(address: string, atoms: number): Promise<string>;
  /** Removes the newest blocks; returns the new height. */
  detach(blocks?: number): Promise<number>;
  /** Returns a payment request of a Lightning peer. With 0 atoms, the payer chooses the amount. */
  createInvoice(atoms: number, description?: string): string;
  /** Makes a Lightning peer pay an invoice of a wallet's node. The amount is only used for an invoice without one. */
  payInvoice(paymentRequest: string, atoms?: number): Promise<void>;
  /** Makes a live ticket miss its vote, after which it is revoked. */
  missVote(ticket: string): Promise<void>;
  /**
   * Generates a long history for a seed, before a wallet is created from it. It covers several days only on an unused
   * network.
   */
  fill(filling: Filling): Promise<number>;
  change(settings: Partial<Settings>): Promise<void>;
  refuseNext(target: Target, message: string, code?: number): Promise<void>;
  delayNext(target: Target, delayMs: number): Promise<void>;
  /** Replaces these fields in the next answer of the wallet daemon or of a service. */
  changeNext(target: Target, answer: Record<string, unknown>): Promise<void>;
  /**
   * The next call is carried out, but its answer is lost: its connection is dropped or, if `isSilent`, the caller never
   * hears of it.
   */
  loseNextAnswer(target: Target, isSilent?: boolean): Promise<void>;
  /** Aborts the running streams of the call. */
  loseStream(target: Target, message?: string, code?: number): Promise<void>;
  /** Makes the next start fail; the comment of each program lists the supported failures. */
  failNextStart(target: Omit<Target, "call">, failure: string): Promise<void>;
  /** Returns all recorded calls. `change({ recording: true })` starts the recording. */
  calls(): readonly RecordedCall[];
  leave(): void;
};

export const controlNetwork = async (options?: JoinOptions): Promise<Control> => {
  const network = await joinNetwork(options);
  const script = (address: string): string => Buffer.from(addressScript(address, network.params)).toString("hex");
  const order = async (wanted: Omit<Order, "id">): Promise<void> => {
    await network.ask("order", wanted);
  };
  return {
    network,
    mine: (blocks, rewardAddress) => network.ask("mine", blocks, rewardAddress && script(rewardAddress)),
    pay: (address, atoms) => network.ask("pay", [{ script: script(address), atoms }]),
    detach: (blocks) => network.ask("detach", blocks),
    createInvoice: (atoms, description = "") => requestOf(PEERS[1], network.name, { atoms, description }),
    payInvoice: async (paymentRequest, atoms = 0) => {
      const request = decodeRequest(paymentRequest, network.name);
      await pay(network, new ChannelBalances(network), { from: PEERS[0].key, request, atoms });
    },
    missVote: (ticket) => network.ask("missVote", ticket),
    fill: (filling) => network.ask("fill", filling),
    change: (settings) => network.ask("change", settings),
    refuseNext: (target, message, code) => order({ ...target, refuse: { message, code } }),
    delayNext: (target, delayMs) => order({ ...target, delayMs }),
    changeNext: (target, answer) => order({ ...target, answer }),
    loseNextAnswer: (target, isSilent) => order({ ...target, lostAnswer: isSilent ? "silent" : "dropped" }),
    loseStream: (target, message = "Stream removed", code) =>
      order({ ...target, lose: true, refuse: { message, code } }),
    failNextStart: (target, failure) => order({ ...target, call: "start", failure }),
    calls: () => network.chain.calls,
    leave: () => network.leave(),
  };
};
