/** Buys tickets, and pays the fees of the VSPs that vote with them. */
import { randomBytes } from "node:crypto";
import { setTimeout as pause } from "node:timers/promises";
import {
  P2PKHPkScriptSize,
  RedeemP2PKHSigScriptSize,
  TicketCommitmentScriptSize,
  UNIT_DIVISOR,
} from "#app/constants/tavrel.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction, transactionHash } from "#app/helpers/msgTx.ts";
import { EstimateSerializeSizeFromScriptSizes } from "#app/helpers/scripts.ts";
import { addrFromSStxPkScrCommitment } from "#app/helpers/tickets.ts";
import type { Draft } from "#simnet/chain/build.ts";
import { commitment, draft, feeOf, input, output, payToKey, serialize, staked } from "#simnet/chain/build.ts";
import type { VspTicket } from "#simnet/chain/chain.ts";
import { ticketPrice } from "#simnet/chain/economy.ts";
import { hash160 } from "#simnet/chain/keys.ts";
import type { OrderHandler } from "#simnet/chain/orderHandler.ts";
import { printer } from "#simnet/program.ts";
import { votingPreferences } from "./agendas.ts";
import type { OwnOutput } from "./history.ts";
import { addStrangers } from "./mixing.ts";
import type { BranchNumber } from "./record.ts";
import { construct, insufficientBalance, newScript, sign, spendableCoins } from "./spending.ts";
import type { Wallet } from "./wallet.ts";

const print = printer("TAVW");

const TICKET_FEE = feeOf(
  EstimateSerializeSizeFromScriptSizes(
    [RedeemP2PKHSigScriptSize],
    [P2PKHPkScriptSize + 1, TicketCommitmentScriptSize, P2PKHPkScriptSize + 1],
    0,
  ),
);

/** Every VSP's fee for a ticket. */
const VSP_FEE = 0.05 * UNIT_DIVISOR;
/** A coin that is reserved for the VSP's fee also pays for its own transaction. */
const VSP_FEE_COIN = VSP_FEE + feeOf(1000);

export type Purchase = {
  account: number;
  count: number;
  changeAccount: number;
  /** Set for a mixed purchase: the tickets' coins return to addresses of this account and branch. */
  mixing?: { account: number; branch: BranchNumber };
  votingAccount?: number;
  /** Includes its scheme; empty for none. */
  vspHost: string;
  expiry?: number;
  confirmations?: number;
  passphrase?: Uint8Array;
  /** Unsigned transactions are not published. */
  unsigned: boolean;
};

export type Bought = { hashes: string[]; tickets: Draft[]; split: Draft };

const publish = (wallet: Wallet, transaction: Draft): Promise<string> =>
  wallet.network.ask("publish", serialize(transaction).toString("hex"));

/** The price and fee of one ticket in the next block. */
export const ticketCost = ({ height, params }: Wallet): number => ticketPrice(height + 1, params) + TICKET_FEE;

/**
 * First, one transaction splits the account's coins into the exact cost of each ticket; then each ticket spends one of
 * its outputs. With a VSP, one more coin per ticket is reserved for its fee.
 */
export const buyTickets = (wallet: Wallet, orderHandler: OrderHandler, purchase: Purchase): Promise<Bought> =>
  wallet.spendInTurn(() => buy(wallet, orderHandler, purchase));

const buy = async (wallet: Wallet, orderHandler: OrderHandler, purchase: Purchase): Promise<Bought> => {
  const { account, changeAccount, mixing, vspHost, unsigned, passphrase = new Uint8Array() } = purchase;
  const canSign = (needed: number): boolean => passphrase.length > 0 || wallet.isUnlocked(needed);
  // the account that receives the split coins signs the tickets
  const home = mixing?.account ?? account;
  if (!unsigned && passphrase.length === 0) for (const needed of [account, home]) wallet.demandUnlocked(needed);
  const cost = ticketCost(wallet);
  const coins = spendableCoins(wallet, account, purchase.confirmations ?? 0);
  // a mixed purchase continues with fewer tickets, a regular one fails
  const balance = coins.reduce((sum, { value }) => sum + value, 0);
  const count = mixing ? Math.min(purchase.count, Math.floor(balance / cost)) : purchase.count;
  const feeCoins = vspHost && !unsigned ? coins.filter(({ value }) => value >= VSP_FEE_COIN).slice(-count) : [];
  if (count === 0 || (vspHost && !unsigned && feeCoins.length < count)) throw insufficientBalance();

  const split = construct({
    coins: coins.filter((coin) => !feeCoins.includes(coin)),
    outputs: Array.from({ length: count }, () => output(cost, newScript(wallet, home, mixing?.branch ?? 1))),
    changeScript: () => newScript(wallet, changeAccount, 1),
  });
  if (mixing) await addStrangers(wallet.network, split.transaction, cost);
  const splitHash = transactionHash(split.transaction);
  const firstPart = split.changeIndex + 1;
  const made = Array.from({ length: count }, (_, i) => {
    const voting = wallet.nextAddress(purchase.votingAccount ?? account, 0, true);
    const returning = wallet.nextAddress(home, mixing?.branch ?? 0, true);
    const transaction = draft(
      [input({ hash: splitHash, index: firstPart + i, value: cost })],
      [
        output(cost - TICKET_FEE, staked("ticket", payToKey(hash160(voting.publicKey)))),
        output(0, commitment(hash160(returning.publicKey), cost)),
        output(0, staked("change", payToKey(new Uint8Array(20)))),
      ],
      purchase.expiry,
    );
    return { transaction, hash: transactionHash(transaction), voting, returning: returning.address };
  });
  const bought = {
    hashes: made.map(({ hash }) => hash),
    tickets: made.map((one) => one.transaction),
    split: split.transaction,
  };
  if (unsigned) return bought;

  sign(wallet, split.transaction, passphrase);
  await publish(wallet, split.transaction);
  for (const [i, { transaction, hash, voting, returning }] of made.entries()) {
    sign(wallet, transaction, passphrase);
    await publish(wallet, transaction);
    const ticket: VspTicket = {
      ticket: hash,
      host: vspHost,
      votingAddress: voting.address,
      commitmentAddress: returning,
      feeAtoms: VSP_FEE,
      feeHash: "",
      feeStatus: "started",
      votingKey: canSign(voting.account) ? rawToHex(wallet.privateKey(voting, passphrase)) : undefined,
      ...votingPreferences(wallet.record, hash),
    };
    await wallet.network.ask("putVspTicket", ticket);
    if (vspHost) await payVspFee(wallet, orderHandler, ticket, feeCoins[i], changeAccount, passphrase);
  }
  return bought;
};

/** One of so many VSP answers takes a while, during which the account that pays must stay unlocked. */
const SLOW_ANSWERS = 4;
const SLOW_ANSWER_MS = 500;

/** If a fee can't be paid, the ticket stays registered with its VSP, and the payment can be retried. */
const payVspFee = async (
  wallet: Wallet,
  orderHandler: OrderHandler,
  ticket: VspTicket,
  coin: OwnOutput,
  changeAccount: number,
  passphrase?: Uint8Array,
): Promise<void> => {
  try {
    await orderHandler.applyOrders("VspFee", () => ({ host: ticket.host, ticket: ticket.ticket }));
    if (Number.parseInt(ticket.ticket.slice(-1), 16) % SLOW_ANSWERS === 0) await pause(SLOW_ANSWER_MS);
    const { transaction } = construct({
      coins: [coin],
      outputs: [output(ticket.feeAtoms, payToKey(randomBytes(20)))],
      changeScript: () => newScript(wallet, changeAccount, 1),
    });
    sign(wallet, transaction, passphrase);
    const feeHash = await publish(wallet, transaction);
    await wallet.network.ask("putVspTicket", { ...ticket, feeHash, feeStatus: "paid" });
  } catch (error) {
    print("ERR", `fee of ticket ${ticket.ticket} for ${ticket.host}: ${(error as Error).message}`);
    await wallet.network.ask("putVspTicket", { ...ticket, feeHash: "", feeStatus: "errored" });
  }
};

const FEE_CONFIRMATIONS = 6;

/** The wallet's tickets at a VSP, with the current status of their fees. */
export const vspTickets = ({ history, height, network }: Wallet): VspTicket[] =>
  [...network.chain.vspTickets.values()]
    .filter(({ ticket, host }) => host && history.transactions.has(ticket))
    .map((ticket) => {
      const fee = network.chain.transactions.get(ticket.feeHash);
      const isConfirmed = fee && history.confirmations(fee, height) >= FEE_CONFIRMATIONS;
      return isConfirmed ? { ...ticket, feeStatus: "confirmed" } : ticket;
    });

/** The wallet's tickets that have not voted and are at no VSP. */
export const unmanagedTickets = ({ history, network, record, params }: Wallet): VspTicket[] =>
  [...history.unspent].filter(history.isTicketOutput).flatMap(({ transaction, owner }) => {
    const ticket = transaction.hash;
    if (network.chain.vspTickets.get(ticket)?.host) return [];
    const commitment = decodeRawTransaction(transaction.raw).outputs[1].script;
    return {
      ticket,
      host: "",
      votingAddress: owner.address,
      commitmentAddress: addrFromSStxPkScrCommitment(commitment, params).address ?? "",
      feeAtoms: VSP_FEE,
      feeHash: "",
      feeStatus: "started",
      ...votingPreferences(record, ticket),
    };
  });

export type FeeAccounts = { feeAccount: number; changeAccount: number };

/** Pays the fees of tickets to a VSP, which votes with them from then on. */
export const payFees = async (
  wallet: Wallet,
  orderHandler: OrderHandler,
  host: string,
  tickets: readonly VspTicket[],
  { feeAccount, changeAccount }: FeeAccounts,
): Promise<void> => {
  if (tickets.length === 0) return;
  wallet.demandUnlocked(feeAccount);
  await wallet.spendInTurn(async () => {
    for (const ticket of tickets) {
      const coin = spendableCoins(wallet, feeAccount, 0).findLast(({ value }) => value >= VSP_FEE_COIN);
      if (!coin) throw insufficientBalance();
      await payVspFee(wallet, orderHandler, { ...ticket, host }, coin, changeAccount);
    }
  });
};
