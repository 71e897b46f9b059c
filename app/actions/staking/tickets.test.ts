/** Buys tickets, manually and by the auto-buyer, with every outcome that the daemon may report. */
import { beforeEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { VSP_FEE_PROCESS_ERRORED } from "#app/constants/quelmont.ts";
import type { PurchasedTickets } from "#app/constants/records.ts";
import { hasTicketFeeError } from "#app/selectors/index.ts";
import { eventually } from "#test/eventually.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { bought as boughtAt } from "#test/page/fakeHistory.ts";
import { lockedAccounts, openFakeWallet, StreamSource, testAccount } from "#test/page/fakeWallet.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import { startTicketBuyerAttempt, ticketBuyerCancel } from "./ticketBuyer.ts";
import { purchaseTicketsAttempt } from "./ticketPurchase.ts";

// Vitest hoists this call above the imports, so the actions imported above already receive the
// test bridge as their `wallet`.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Many cases provoke failures on purpose, and this keeps what they log with console.error out of
// the test output.
beforeEach(() => {
  vi.spyOn(console, "error").mockReturnValue();
});

const VSP = { host: "vsp.example.org", pubkey: "key" };
/**
 * With 1000 spendable, two tickets at 100 cost 200, so the balance condition in `lacksOutputs`
 * holds by default and the number of coins decides.
 */
const PRICE = 100;

const account = (value: number, spendable = 1000) => ({ value, name: `account ${value}`, spendable, encrypted: true });
/**
 * The hashes are all equal, which is enough here: `buyTickets` compares the length of
 * `ticketHashes` with the number asked for.
 */
const bought = (count: number): PurchasedTickets => ({
  ticketHashes: Array(count).fill("ticket"),
  ticketHashesList: [],
  ticketsList: [],
  splitTx: "",
});

type State = NonNullable<Parameters<typeof openFakeWallet>[1]>;

/**
 * Opens a wallet with three accounts whose bridge writes purchases and opened streams to `log`,
 * together with the accounts unlocked at that moment. Cases change the behaviour by replacing
 * entries of `answers` after opening, and they steer a stream through its source in `streams`.
 */
const openWallet = (state: State = {}) => {
  const log: string[] = [];
  const streams: StreamSource[] = [];
  const open = async (name: string) => {
    // The array is joined with commas in the string, so accounts 0 and 2 read "0,2". `unlocked` is
    // declared further down, which works because this runs when a stream is opened, after
    // `openWallet` has returned.
    log.push(`${name} with ${[...unlocked].sort()} unlocked`);
    const source = new StreamSource();
    streams.push(source);
    return source.stream<Record<string, never>>();
  };
  const balances = [0, 1, 2].map((number) => testAccount(number, `account ${number}`));
  const { unlocked, answers: locks } = lockedAccounts(balances);
  const config = memoryConfig();
  const answers: Partial<WalletBridge> = {
    ...locks,
    getWalletCfg: () => config,
    getVSPTrackedTickets: async () => [],
    getTransactions: async () => ({ mined: [], unmined: [] }),
    getTickets: async () => [],
    purchaseTickets: async (_service, { value }, count, isSigned) => {
      log.push(`buy ${count} from ${value}${isSigned ? "" : " unsigned"} with ${[...unlocked].sort()} unlocked`);
      return bought(count);
    },
    startTicketAutoBuyer: () => open("auto-buyer"),
    runAccountMixerRequest: () => open("mixer"),
  };
  // `state.grpc` is spread again inside `grpc`, so that a case that sets mixer fields there adds
  // to the balances and the ticket price instead of replacing them.
  const opened = openFakeWallet(answers, {
    ...state,
    grpc: { balances, getTicketPriceResponse: { ticketPrice: PRICE, height: 1 }, ...state.grpc },
  });
  // Reduces a notice to the last segment of its message id and one value: the original error if
  // there is one, otherwise the number of tickets.
  const notices = () =>
    opened.store
      .getState()
      .snackbar.messages.map(({ message, values }) => [
        "id" in message && message.id.split(".").at(-1),
        values?.originalError ?? values?.numTickets,
      ]);
  return { ...opened, unlocked, log, streams, config, notices, vsp: () => opened.store.getState().vsp };
};

// Account 0 pays the VSP's fees, so a purchase from account 2 must unlock both, while a purchase
// from account 0 unlocks just that one.
it.each([
  { from: 0, unlocked: "0" },
  { from: 2, unlocked: "0,2" },
])("buys from account $from with accounts $unlocked unlocked, and locks them again", async ({ from, unlocked }) => {
  const wallet = openWallet();
  await wallet.store.dispatch(purchaseTicketsAttempt("right", account(from), 3, VSP));
  expect(wallet.log).toEqual([`buy 3 from ${from} with ${unlocked} unlocked`]);
  expect([...wallet.unlocked]).toEqual([]);
  expect(wallet.notices()).toEqual([["purchaseTicketsHeader", 3]]);
  expect(wallet.config.values.used_vsps).toMatchObject([VSP]);
  expect(wallet.config.values.needs_ballotd_process_tickets).toBe(true);
});

it("returns unsigned tickets for a watching-only wallet, without any passphrase", async () => {
  const { store, log, notices, config } = openWallet({ walletLoader: { isWatchingOnly: true } });
  await store.dispatch(purchaseTicketsAttempt("", account(0), 1, VSP));
  // The two spaces before "unlocked" enclose an empty list: no account was unlocked.
  expect(log).toEqual(["buy 1 from 0 unsigned with  unlocked"]);
  expect(notices()).toEqual([]);
  // An unsigned purchase returns before `updateUsedVSPs`, so the VSP is not remembered.
  expect(config.values).not.toHaveProperty("used_vsps");
  expect(store.getState().control.purchaseTicketsRequestAttempt).toBe(false);
});

const LOW = "9 FAILED_PRECONDITION: insufficient balance";
/**
 * The constant in the purchase code contains a line break and indentation; the notice is expected
 * with single spaces.
 */
const FEW_COINS = "Not enough utxo. Need to break the input so one can be reserved for paying the fee.";

// Each case asks for 2 tickets, which need 2 * 2 = 4 coins. With 3 coins the refusal is explained
// by the coins; with 4 the count is no longer too low, and the daemon's own error is shown. The
// last case has just 1 coin, but its error is not about the balance, so the coins do not matter.
it.each([
  { what: "fewer tickets than asked for", answer: bought(1), coins: 9, notice: ["purchaseTicketsHeaderLess", 1] },
  { what: "too few coins for tickets and fees", answer: LOW, coins: 3, notice: ["purchaseTicketsFailed", FEW_COINS] },
  { what: "coins enough but not their sum", answer: LOW, coins: 4, notice: ["purchaseTicketsFailed", LOW] },
  { what: "another refusal", answer: "2 UNKNOWN: no", coins: 1, notice: ["purchaseTicketsFailed", "2 UNKNOWN: no"] },
])("shows a notice for $what", async ({ answer, coins, notice }) => {
  const { store, answers, notices, unlocked } = openWallet();
  answers.purchaseTickets = async () => {
    if (typeof answer === "string") throw answer;
    return answer;
  };
  answers.listUnspentOutputs = async (_service, _account, onOutput) => {
    for (let i = 0; i < coins; i++) onOutput({ amount: 1, txHash: "", outpointIndex: i });
  };
  await store.dispatch(purchaseTicketsAttempt("right", account(0), 2, VSP));
  expect(notices()).toEqual([notice]);
  expect([...unlocked]).toEqual([]);
});

// With 2 new tickets the reading confirms the whole purchase. With 1 it does not, but the ticket
// found is still returned as a smaller purchase. With 0 there is nothing to return, and the error
// reaches the user.
it.each([
  { count: 2, notice: ["purchaseTicketsHeader", 2] },
  { count: 1, notice: ["purchaseTicketsHeaderLess", 1] },
  { count: 0, notice: ["changeNotMade", expect.anything()] },
])("finds the $count tickets of 2 that were bought before the connection broke", async ({ count, notice }) => {
  shortenPauses();
  const { store, answers, notices } = openWallet();
  // This hash is listed before the purchase, so it must not be counted as bought. Otherwise the
  // case with 1 new ticket would pass for a complete purchase of 2.
  const listed = ["an earlier one"];
  answers.getTickets = async () => listed.map((txHash) => ({ ticket: { txHash } }) as never);
  answers.purchaseTickets = async () => {
    // The tickets enter the list before the throw, as if the daemon had bought them and just its
    // answer was lost.
    for (let i = 0; i < count; i++) listed.push(`ticket ${i}`);
    throw "14 UNAVAILABLE: Connection dropped";
  };
  await store.dispatch(purchaseTicketsAttempt("right", account(0), 2, VSP));
  expect(notices()).toEqual([notice]);
});

it("knows of an unpaid fee as soon as the ticket is bought, before the daemon announces the ticket", async () => {
  // The hash must equal the one that `bought` returns and the one listed below with a failed fee,
  // because the fee error is found by matching them.
  const ticket = { ...boughtAt({ height: -1, timestamp: 0 }, { price: PRICE }), txHash: "ticket" };
  const { store, answers } = openWallet({ settings: { currentSettings: { network: "testnet" } as never } });
  answers.getTransactions = async () => ({ mined: [], unmined: [ticket] });
  answers.getTicket = async () => ({ ticket, status: "unmined", spender: {} }) as never;
  answers.getServiceEndpoints = () => ({}) as never;
  answers.getVSPTicketsByFeeStatus = async (_service, status) => ({
    ticketHashes: status === VSP_FEE_PROCESS_ERRORED ? ["ticket"] : [],
  });
  await store.dispatch(purchaseTicketsAttempt("right", account(0), 1, VSP));
  // No transaction notification is sent here, so the ticket can be known just through the reading
  // that `buyTickets` awaits after the purchase.
  expect(hasTicketFeeError(store.getState())).toBe(true);
});

/**
 * The running mixer has its own source, apart from `streams`, so a case can tell the cancelled
 * stream from one opened later.
 */
const openMixingWallet = () => {
  const mixer = new StreamSource();
  const wallet = openWallet({
    walletLoader: { mixedAccount: 1, changeAccount: 2, mixedAccountBranch: 0 },
    grpc: { accountMixerRunning: true, mixerStreamer: mixer.stream() },
  });
  return { ...wallet, mixer };
};

it("leaves a running mixer alone when the passphrase is wrong", async () => {
  const { store, mixer, log, notices } = openMixingWallet();
  await store.dispatch(purchaseTicketsAttempt("wrong", account(0), 1, VSP));
  // The unlocking fails before `buy` runs, so the mixer is neither stopped nor started again, and
  // nothing is logged.
  expect([mixer.isCancelled, store.getState().grpc.accountMixerRunning, log]).toEqual([false, true, []]);
  expect(notices()).toEqual([["wrongPassphrase", expect.anything()]]);
});

it("pauses a running mixer during a purchase, also during one that fails", async () => {
  const { store, answers, mixer, log, unlocked } = openMixingWallet();
  answers.purchaseTickets = async () => {
    throw new Error("no");
  };
  await store.dispatch(purchaseTicketsAttempt("right", account(0), 1, VSP));
  expect(mixer.isCancelled).toBe(true);
  // The purchase does not wait for the mixer's restart, which runs in the background.
  await eventually(() => expect(store.getState().grpc.accountMixerRunning).toBe(true));
  expect(log).toEqual(["mixer with 2 unlocked"]);
  // Account 0 is locked again after the failed purchase, while change account 2 stays unlocked for
  // the restarted mixer.
  expect([...unlocked]).toEqual([2]);
});

it.each([
  {
    what: "is stopped",
    end: async ({ store }: ReturnType<typeof openWallet>) => store.dispatch(ticketBuyerCancel()),
    notice: "Success",
  },
  {
    what: "ends by itself",
    end: async ({ streams }: ReturnType<typeof openWallet>) => streams[0]!.send("end"),
    notice: "Success",
  },
  {
    what: "fails",
    // The error is followed by the end of the stream, and still a single notice is expected, the
    // one for the failure.
    end: async ({ streams }: ReturnType<typeof openWallet>) => {
      streams[0]!.send("error", new Error("2 UNKNOWN: no"));
      streams[0]!.send("end");
    },
    notice: "failed",
  },
])("keeps the accounts of one auto-buyer unlocked until it $what", async ({ end, notice }) => {
  const wallet = openWallet({ walletLoader: { mixedAccount: 1, changeAccount: 2, mixedAccountBranch: 0 } });
  const { store, streams, unlocked, log, notices, vsp } = wallet;
  const start = () => store.dispatch(startTicketBuyerAttempt("right", account(1), 5, VSP));
  // The second start comes before the first has finished, and the third while the auto-buyer runs.
  // Both must yield the first one's result, without opening another stream.
  const [first, second] = await Promise.all([start(), start()]);
  expect(second).toBe(first);
  expect(await start()).toBe(first);
  expect(log).toEqual(["auto-buyer with 1,2 unlocked"]);
  // A manual purchase unlocks and locks account 0 meanwhile; it must not lock accounts 1 and 2,
  // which the auto-buyer still needs.
  await store.dispatch(purchaseTicketsAttempt("right", account(0), 1, VSP));
  expect([...unlocked].sort()).toEqual([1, 2]);
  expect(vsp()).toMatchObject({ ticketAutoBuyerRunning: true, account: "account 1", balanceToMaintain: 5 });

  await end(wallet);
  await eventually(() => expect([...unlocked]).toEqual([]));
  expect(vsp().ticketAutoBuyerRunning).toBe(false);
  expect(streams).toHaveLength(1);
  // The two skipped notices were shown before the end, one of them for the manual purchase.
  expect(notices().slice(2)).toMatchObject([[notice, notice === "failed" ? expect.stringContaining("no") : undefined]]);
});
