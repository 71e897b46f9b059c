/** Calculates the accounts' balances: spendable, locked, immature and so on. */
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { returnScript } from "#simnet/chain/build.ts";
import type { ChainTransaction } from "#simnet/chain/chain.ts";
import { payeeOf } from "./history.ts";
import type { Wallet } from "./wallet.ts";

/**
 * `total` is the sum of the other kinds except `votingAuthority`, see `balances`.
 */
export type Balance = {
  total: number;
  spendable: number;
  immatureReward: number;
  immatureStakeGeneration: number;
  lockedByTickets: number;
  votingAuthority: number;
  unconfirmed: number;
};

/** The account to which a ticket's coins return. */
const returningAccount = ({ book }: Wallet, ticket: ChainTransaction): number | undefined => {
  // The ticket's second output says where its coins go back to; it is turned into the script that
  // would pay them, whose payee is then looked up. The result is undefined if that payee is not in
  // the wallet's book.
  const payee = payeeOf(returnScript(decodeRawTransaction(ticket.raw).outputs[1].script));
  return payee === undefined ? undefined : book.find(payee)?.account;
};

/** The balances of all accounts that have any. */
export const balances = (wallet: Wallet, confirmations: number): Map<number, Balance> => {
  const { history, height } = wallet;
  const found = new Map<number, Balance>();
  const add = (account: number, kind: keyof Balance, value: number): void => {
    const balance = found.get(account) ?? noBalance();
    found.set(account, balance);
    balance[kind] += value;
    // the voting right alone does not make the ticket the wallet's
    if (kind !== "votingAuthority") balance.total += value;
  };
  for (const coin of history.unspent) {
    const { transaction, value, owner } = coin;
    const { account } = owner;
    // Comes before the test of maturity, so that a ticket's output never counts as spendable. The
    // two accounts may differ: a ticket of 50 adds 50 to the voting account's `votingAuthority`,
    // and 50 to both `lockedByTickets` and `total` of the account that gets the coins back.
    if (history.isTicketOutput(coin)) {
      add(account, "votingAuthority", value);
      const returning = returningAccount(wallet, transaction);
      if (returning !== undefined) add(returning, "lockedByTickets", value);
    } else if (history.isMature(coin, height)) {
      // With 2 confirmations asked for, a coin that has 1 is still unconfirmed; with 0, each
      // mature coin is spendable.
      const isConfirmed = history.confirmations(transaction, height) >= confirmations;
      add(account, isConfirmed ? "spendable" : "unconfirmed", value);
    } else if (transaction.kind === "coinbase") add(account, "immatureReward", value);
    else if (transaction.kind === "ticket") add(account, "unconfirmed", value);
    else add(account, "immatureStakeGeneration", value);
  }
  return found;
};

/**
 * Makes a new object each time, because `balances` adds to it in place.
 */
export const noBalance = (): Balance => ({
  total: 0,
  spendable: 0,
  immatureReward: 0,
  immatureStakeGeneration: 0,
  lockedByTickets: 0,
  votingAuthority: 0,
  unconfirmed: 0,
});
