/*
 * Checks how the daemon's records become the entries that the page shows. `credit` and `debit`
 * build the wallet's side of a transaction, `rawTx` its encoded form, and `openWallet` a store
 * whose daemon answers are set by the test. Regular transactions are compared on a few fields
 * only. The stake tests share one ticket and one vote, whose amounts and hashes must fit together,
 * since each is completed from the other.
 */
import { expect, it, vi } from "vitest";
import type { CreditRecord, DebitRecord, TransactionRecord } from "#app/constants/records.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { selializeNoWitnessEncode } from "#app/helpers/msgTx.ts";
import type { NormalizedRegularTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { openFakeWallet, testAccount, testTransaction } from "#test/page/fakeWallet.ts";
import { getNonWalletOutputs, normalizeBatchTx, normalizeTx } from "./transactionNormalizing.ts";

// Vitest moves this call above the imports, so the modules under test get the test bridge when
// they load.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const credit = (index: number, amount: number, changes: Partial<CreditRecord> = {}): CreditRecord => ({
  index,
  amount,
  account: 0,
  internal: false,
  address: "",
  outputScript: "",
  ...changes,
});
const debit = (previousAmount: number, previousAccount = 0): DebitRecord => ({
  index: 0,
  previousAmount,
  previousAccount,
});

const change = { internal: true };

const openWallet = (answers: Parameters<typeof openFakeWallet>[0] = {}) =>
  openFakeWallet(
    { getServiceEndpoints: () => ({}) as never, ...answers },
    { grpc: { balances: [testAccount(0, "default"), testAccount(1, "savings")] } },
  ).store;

type Shown = Partial<NormalizedRegularTransaction>;

// The direction follows from comparing the debits with credits plus fee. In the first case 30 + 5
// is less than 100, so 65 went to others; in the second 60 + 35 + 5 equals 100, so only the fee
// was lost. The third leaves the change of 2 out of the amount; the fourth shows the change, as
// nothing else was received.
it.each<{ what: string; record: Partial<TransactionRecord>; shown: Shown }>([
  {
    what: "a payment to others, with change",
    record: { debits: [debit(100)], credits: [credit(1, 30, change)], fee: 5 },
    shown: { txDirection: "sent", txAmount: 65, txAccountName: "default" },
  },
  {
    what: "a move to another account, which costs the fee",
    record: { debits: [debit(100)], credits: [credit(0, 60, { account: 1 }), credit(1, 35, change)], fee: 5 },
    shown: { txDirection: "ticketfee", txAmount: 5, txAccountNameCredited: "savings", txAccountNameDebited: "default" },
  },
  {
    what: "a payment received",
    record: { credits: [credit(0, 40, { account: 1 }), credit(3, 2, change)], amount: 42 },
    shown: { txDirection: "received", txAmount: 40, txAccountName: "savings" },
  },
  {
    what: "a payment received on an address for change",
    record: { credits: [credit(0, 40, change)], amount: 40 },
    shown: { txDirection: "received", txAmount: 40, txAccountName: "default" },
  },
])("shows $what", async ({ record, shown }) => {
  const store = openWallet();
  expect(await store.dispatch(normalizeTx(testTransaction("a", -1, record)))).toMatchObject({
    ...shown,
    isPending: true,
    blockHash: null,
  });
});

/**
 * The input names the hash of `ticket` below, so a vote encoded here leads to that ticket. The
 * default script is a lone OP_RETURN, which pays no address.
 */
const rawTx = (outputs: { value: number; script?: number[] }[]) =>
  rawToHex(
    selializeNoWitnessEncode({
      version: 1,
      inputs: [{ prevTxId: "ab".repeat(32), outputIndex: 0, outputTree: 1, sequence: 0 }],
      outputs: outputs.map(({ value, script = [0x6a] }) => ({ value, version: 0, script: Uint8Array.from(script) })),
      lockTime: 0,
      expiry: 0,
    }),
  );

it.each([
  { count: 10, second: { isChange: true } },
  { count: 11, second: {} },
])("marks the wallet's own outputs in transactions of up to ten outputs, but not of $count", ({ count, second }) => {
  // Each value equals its index, so value 1 proves that the second output was matched with the
  // credit of index 1.
  const outputs = Array.from({ length: count }, (_, value) => ({ value }));
  const record = testTransaction("a", 1, { rawTx: rawTx(outputs), credits: [credit(1, 1)] });
  const found = getNonWalletOutputs(TestNetParams, record);
  expect(found).toHaveLength(count);
  expect(found[1]).toEqual({ address: "", value: 1, ...second });
});

/**
 * Two coins of 1000 in total: 700 for the ticket, 250 and 40 as change, 10 as fee. The voting right belongs to another
 * wallet.
 */
const ticket = testTransaction("ab".repeat(32), 10, {
  isStake: true,
  txType: "ticket",
  type: 1,
  fee: 10,
  timestamp: 50,
  debits: [debit(600, 1), debit(400)],
  credits: [credit(2, 250), credit(4, 40)],
  rawTx: rawTx([{ value: 700 }, { value: 0 }, { value: 250 }, { value: 0 }, { value: 40 }]),
});
const vote = testTransaction("vote", 20, {
  isStake: true,
  txType: "vote",
  type: 2,
  timestamp: 90,
  debits: [debit(700)],
  credits: [credit(2, 781)],
  rawTx: rawTx([{ value: 0 }, { value: 0 }, { value: 781 }]),
});
/**
 * A null hash means that there is no spender: the normalizer then drops the whole record.
 */
const unspent = { ...testTransaction(""), txHash: null };

it("shows the same price, investment and reward for a ticket and for its vote", async () => {
  const store = openWallet({
    getTicket: async () => ({
      status: "voted",
      block: null,
      ticket: { ...ticket, vspHost: "https://vsp" },
      spender: vote,
    }),
  });
  const both = await store.dispatch(normalizeBatchTx([ticket, vote]));
  for (const shown of both) {
    // No credit has index 0, so the price is read from the raw transaction's first output. The
    // change is the credits at even indexes, 250 + 40 = 290, the investment 1000 - 290 = 710, and
    // the reward 781 - 710 = 71, a tenth of it. The account is that of the ticket's first debit.
    expect(shown).toMatchObject({
      isStake: true,
      status: "voted",
      ticketHash: ticket.txHash,
      spenderHash: "vote",
      ticketPrice: 700,
      ticketChange: 290,
      ticketInvestment: 710,
      ticketReturnAmount: 781,
      ticketReward: 71,
      ticketStakeRewards: 0.1,
      enterTimestamp: 50,
      leaveTimestamp: 90,
      accountName: "savings",
      ticketTx: { vspHost: "https://vsp" },
    });
  }
  expect(both.map(({ txHash, txType }) => [txHash, txType])).toEqual([
    [ticket.txHash, "ticket"],
    ["vote", "vote"],
  ]);
});

it("shows a live ticket without a reward", async () => {
  const store = openWallet({
    getTicket: async () => ({ status: "live", block: null, ticket: { ...ticket, vspHost: "" }, spender: unspent }),
  });
  const shown = await store.dispatch(normalizeTx(ticket));
  expect(shown).toMatchObject({
    status: "live",
    spenderTx: null,
    spenderHash: null,
    leaveTimestamp: null,
    spenderTxFee: 0,
  });
  // The reward fields are added only together with a spender, so the key itself must be absent.
  expect(shown).not.toHaveProperty("ticketReward");
});

it("shows the known fields when the daemon has no more details of a ticket or a vote", async () => {
  const store = openWallet({
    getTicket: async () => {
      throw new Error("5 NOT_FOUND");
    },
  });
  // The failure is caught for each record; otherwise one ticket would reject the whole batch. The
  // ticket still gets its price from its own outputs, and the vote takes the place of its unknown
  // ticket, hence its own hash as `ticketHash`.
  const shown = await store.dispatch(normalizeBatchTx([testTransaction("a"), ticket, vote]));
  expect(shown).toMatchObject([
    { txHash: "a" },
    { status: "unknown", ticketPrice: 700 },
    { status: "voted", ticketHash: "vote", spenderHash: "vote" },
  ]);
});
