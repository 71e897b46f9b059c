/**
 * What a test, or a curious person, may do to the network: make blocks, pay, take blocks back, and have the next calls
 * and starts of its programs fail as ordered. Amounts are in atoms.
 */
import { addressScript } from "#simnet/chain/build.ts";
import type { Order, RecordedCall, Settings } from "#simnet/chain/chain.ts";
import type { JoinOptions, Network } from "#simnet/chain/client.ts";
import { joinNetwork } from "#simnet/chain/client.ts";
import type { Filling } from "#simnet/chain/miner.ts";
import { Ledger } from "#simnet/zerira/ledger.ts";
import { decodeRequest } from "#simnet/zerira/paymentRequest.ts";
import { pay } from "#simnet/zerira/payments.ts";
import { PEERS, requestOf } from "#simnet/zerira/peers.ts";

export type Target = Pick<Order, "program" | "call" | "instance">;

export type Control = {
  network: Network;
  /** Makes blocks with all that waits; gives the new height. The rewards go to the address, if one is given. */
  mine(blocks?: number, rewardAddress?: string): Promise<number>;
  /** Gives the transaction's hash. It waits for a block. */
  pay(address: string, atoms: number): Promise<string>;
  /** Takes the newest blocks back; gives the new height. */
  detach(blocks?: number): Promise<number>;
  /** A Lightning peer asks to be paid; gives the payment request. With 0 atoms, the payer chooses. */
  createInvoice(atoms: number, description?: string): string;
  /** A Lightning peer pays an invoice of a wallet's node. The amount is for an invoice that names none. */
  payInvoice(paymentRequest: string, atoms?: number): Promise<void>;
  /** Has a live ticket miss its vote, after which it is revoked. */
  missVote(ticket: string): Promise<void>;
  /**
   * Gives a seed a long history, before a wallet is created from it. It spreads over the days only where nothing else
   * has happened in the network yet.
   */
  fill(filling: Filling): Promise<number>;
  change(settings: Partial<Settings>): Promise<void>;
  refuseNext(target: Target, message: string, code?: number): Promise<void>;
  delayNext(target: Target, delayMs: number): Promise<void>;
  /** Has the next answer of the wallet daemon or of a service say something else in these fields. */
  changeNext(target: Target, answer: Record<string, unknown>): Promise<void>;
  /** Breaks the running streams of the call off. */
  loseStream(target: Target, message?: string, code?: number): Promise<void>;
  /** Each program says which failures of its start it knows. */
  failNextStart(target: Omit<Target, "call">, failure: string): Promise<void>;
  /** The calls received since `change({ recording: true })`. */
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
      await pay(network, new Ledger(network), { from: PEERS[0].key, request, atoms });
    },
    missVote: (ticket) => network.ask("missVote", ticket),
    fill: (filling) => network.ask("fill", filling),
    change: (settings) => network.ask("change", settings),
    refuseNext: (target, message, code) => order({ ...target, refuse: { message, code } }),
    delayNext: (target, delayMs) => order({ ...target, delayMs }),
    changeNext: (target, answer) => order({ ...target, answer }),
    loseStream: (target, message = "Stream removed", code) =>
      order({ ...target, lose: true, refuse: { message, code } }),
    failNextStart: (target, failure) => order({ ...target, call: "start", failure }),
    calls: () => network.chain.calls,
    leave: () => network.leave(),
  };
};
