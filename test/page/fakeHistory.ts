/**
 * A fake wallet history, for tests of calculations from it:
 *
 *     vi.mock("#app/middleware/walletHistory.ts", () => import("#test/page/fakeHistory.ts"));
 *
 * Amounts are in atoms. Records of the same height form a block.
 */
import type { CreditRecord, DebitRecord, TransactionRecord } from "#app/constants/records.ts";
import { draft, input, output, serialize } from "#simnet/chain/build.ts";
import { testTransaction } from "./fakeWallet.ts";

/**
 * Shared by all tests that use this module instance: a history stays until the next `putHistory`
 * replaces it.
 */
let mined: readonly TransactionRecord[] = [];

/** Sets the transactions that the daemon lists from now on, oldest first. */
export const putHistory = (records: readonly TransactionRecord[]): void => {
  mined = records;
};

/** Like the daemon: returns whole blocks in either direction, until the target count is reached. */
export const streamHistory = async (
  _wallet: unknown,
  _walletService: string,
  startHeight: number,
  endHeight: number,
  targetCount: number,
  onTransactions: (mined: TransactionRecord[], unmined: TransactionRecord[]) => unknown,
): Promise<void> => {
  // Both ends are inclusive, and either argument may be the larger one.
  const [low, high] = [Math.min(startHeight, endHeight), Math.max(startHeight, endHeight)];
  // Nothing is sorted here: the set keeps the order of first appearance, so the blocks come in
  // order only if `putHistory` received its records oldest first.
  const heights = [...new Set(mined.map(({ height }) => height))].filter((height) => height >= low && height <= high);
  let sent = 0;
  // A start above the end means newest first. `reverse` changes only the filtered array, not
  // `mined`.
  for (const height of startHeight > endHeight ? heights.reverse() : heights) {
    // Checked only between blocks, so a block is never split and the target can be exceeded: with
    // a target of 3 and blocks of 2 records, 4 are sent. A target of 0 sets no limit.
    if (targetCount > 0 && sent >= targetCount) return;
    const block = mined.filter((record) => record.height === height).map((record, index) => ({ ...record, index }));
    sent += block.length;
    // Waiting here keeps the next block back until the callback has finished with this one. The
    // list of unmined transactions is always empty.
    await onTransactions(block, []);
  }
};

const credit = (index: number, amount: number): CreditRecord => ({
  index,
  account: 0,
  internal: false,
  amount,
  address: "",
  outputScript: "",
});
const debit = (previousAmount: number, index = 0): DebitRecord => ({ index, previousAccount: 0, previousAmount });
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);

/**
 * Never reset, so each record made by this module gets a hash of its own, even across calls of
 * `putHistory`.
 */
let made = 0;
const hash = () => (++made).toString(16).padStart(64, "0");

type Place = { height: number; timestamp: number };

const record = (
  { height, timestamp }: Place,
  txType: NonNullable<TransactionRecord["txType"]>,
  debits: DebitRecord[],
  credits: CreditRecord[],
  changes: Partial<TransactionRecord> = {},
) => {
  const debitsAmount = sum(debits.map(({ previousAmount }) => previousAmount));
  const creditsAmount = sum(credits.map(({ amount }) => amount));
  // The net effect on the wallet: a ticket with price 100, fee 1 and change 20 has debits of 121
  // and credits of 120, so its amount is -1.
  const amount = creditsAmount - debitsAmount;
  const isStake = txType !== "regular" && txType !== "coinbase";
  const own = { txType, timestamp, debits, credits, debitsAmount, creditsAmount, amount, isStake };
  // `testTransaction` would set the direction to "received", so it is cleared first; `changes`
  // come last and can set it again.
  return testTransaction(hash(), height, { ...own, direction: undefined, ...changes });
};

export const received = (place: Place, amount: number) =>
  record(place, "regular", [], [credit(0, amount)], { direction: "received" });
export const sent = (place: Place, amount: number) =>
  record(place, "regular", [debit(amount)], [], { direction: "sent" });
export const coinbaseFor = (place: Place, amount: number) => record(place, "coinbase", [], [credit(0, amount)]);

export const bought = (
  place: Place,
  { price, fee = 0, change = 0 }: { price: number; fee?: number; change?: number },
) => record(place, "ticket", [debit(price + fee + change)], [credit(0, price), credit(2, change)], { type: 1, fee });

/**
 * The serialized transaction has the ticket's hash in its only input, which links a vote or
 * revocation to its ticket. The amounts are only in the record, not in these bytes.
 */
const spending = (ticket: Pick<TransactionRecord, "txHash">) =>
  serialize(draft([input({ hash: ticket.txHash!, index: 0, value: 0, tree: 1 })], [output(0, new Uint8Array())]));

/**
 * `credits[0]` is the ticket's price, as `bought` puts it first. A ticket of 100 that returns 103
 * gives an amount of 3.
 */
export const voted = (place: Place, ticket: TransactionRecord, amount: number) =>
  record(place, "vote", [debit(ticket.credits[0]!.amount, 1)], [credit(2, amount)], {
    type: 2,
    rawTx: spending(ticket).toString("hex"),
  });
export const revoked = (place: Place, ticket: TransactionRecord, amount: number) =>
  record(place, "revocation", [debit(ticket.credits[0]!.amount)], [credit(0, amount)], {
    type: 3,
    rawTx: spending(ticket).toString("hex"),
  });
