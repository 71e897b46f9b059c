/** Commands for VSPs, with all their answers and the daemon's: which accounts are unlocked, and which one pays. */
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import type { AddressValidation, HttpAnswer, TicketRecord } from "#app/constants/records.ts";
import type { ListedVSP, VSPInfo, VSPTicketStatus } from "#app/helpers/serviceAnswers.ts";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { getAvailableVSPs, isProcessingManaged } from "#app/selectors/index.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { heldCalls, lockedAccounts, openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import * as vsp from "../VSPActions.ts";

// Vitest hoists this call above the imports, so the command modules already receive the test
// bridge when they import `wallet`. Without it they would call the application's bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Timeouts are stepped through by hand on a fake clock, so a wait of five seconds costs no real
// time. Vitest runs the returned function after each test, which restores the real timers.
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "error").mockReturnValue();
  return () => void vi.useRealTimers();
});

type Listed = Partial<ListedVSP["vspData"]>;
/** A VSP's answer to a request for its information: a timeout, an error, or its key. */
type Told = "late" | Error | Partial<VSPInfo>;

/**
 * The defaults pass the listing's checks: the network matches the one `openWallet` sets, and 1.3.0
 * is above the minimum version 1.1.0. A test names only the field that it is about.
 */
const listed = (host: string, changes: Listed = {}): ListedVSP => ({
  host,
  vspData: { network: "testnet", ballotdversion: "1.3.0", feepercentage: 1, closed: false, ...changes },
});

type State = NonNullable<Parameters<typeof openFakeWallet>[1]>;

/**
 * Opens a wallet with accounts 0 to 2. `log` records the calls to the daemon and the accounts that were unlocked during
 * each.
 */
const openWallet = (vsps: Record<string, Told> = {}, state: State = {}) => {
  // `asked` is kept apart from `log`, so that tests can compare the whole log without the requests
  // for VSP information, and count those requests on their own.
  const log: string[] = [];
  const asked: string[] = [];
  const balances = [0, 1, 2].map((number) => testAccount(number, `account ${number}`));
  const { unlocked, answers: locks } = lockedAccounts(balances);
  const config = memoryConfig();
  // One function serves four daemon calls, because they all take the service, host, key, fee
  // account and change account in this order. It reads `unlocked` when the call starts, so an
  // entry such as "tell a A from 1 to 2, unlocked 0,1,2" shows the locks at that moment. With
  // nothing unlocked, the entry ends in a space.
  const process =
    (name: string) =>
    async (_service: unknown, host: string, pubkey: string, feeAccount: number, changeAccount: number) => {
      log.push(`${name} ${host} ${pubkey} from ${feeAccount} to ${changeAccount}, unlocked ${[...unlocked].sort()}`);
      return {};
    };
  const answers: Partial<WalletBridge> = {
    ...locks,
    // The same object is returned at each call, so what a command stores can be read from
    // `config.values` afterwards.
    getWalletCfg: () => config,
    getServiceEndpoints: () => ({ EXPLORER_PAGES_TESTNET: "https://explorer" }) as never,
    getAllVSPs: async () => Object.keys(vsps).map((host) => listed(host)),
    allowVSPHost: async () => {},
    // The host is recorded before the outcome is decided, so failed and unanswered requests count
    // too. `vsps` is read at each call, which lets a test change an answer between two commands. A
    // "late" answer is a promise that stays pending, so only the caller's own timeout ends the
    // wait.
    getVSPInfo: async (origin) => {
      const host = origin.replace("https://", "");
      asked.push(host);
      const told = vsps[host]!;
      if (told instanceof Error) throw told;
      return told === "late" ? new Promise(() => {}) : { status: 200, data: told as VSPInfo };
    },
    getVSPTrackedTickets: async () => [],
    getTickets: async () => [],
    getVSPTicketsByFeeStatus: async (_service, feeStatus) => {
      log.push(`list ${feeStatus}`);
      return { ticketHashes: [] };
    },
    processManagedTickets: process("manage"),
    processUnmanagedTicketsStartup: process("hand over"),
    syncVSPTickets: process("retry"),
    setBallotdAgendaChoices: process("tell"),
  };
  // `grpc` is merged separately after `state`: otherwise a test that sets any `grpc` field would
  // drop the balances, and with them the accounts.
  const opened = openFakeWallet(answers, {
    settings: { currentSettings: { network: "testnet" } as never },
    ...state,
    grpc: { balances, ...state.grpc },
  });
  // Flattens each message to its id followed by its values, for example ["sync.vsp.failed", "no
  // coins"]. A message without an id starts with false.
  const notices = () =>
    opened.store
      .getState()
      .snackbar.messages.map(({ message, values }) => ["id" in message && message.id, ...Object.values(values ?? {})]);
  return { ...opened, ...opened.store, log, asked, unlocked, config, notices };
};

const MIXING = { mixedAccount: 1, changeAccount: 2 };
/**
 * The fee states in the order in which the tickets are listed after the daemon's work. Tests
 * compare the whole log with it, so a changed order or a skipped state fails them.
 */
const LISTS = ["list 2", "list 0", "list 1", "list 3"];

describe("the listing", () => {
  // The VSP with an empty network counts as one of mainnet, and the entry without `vspData`
  // appears in neither listing. Version 1.1.0 is the lowest that is not outdated, so "other" tests
  // the boundary and 1.0.9 lies just below it.
  it.each([
    { network: "testnet", hosts: ["test"] },
    { network: "mainnet", hosts: ["main", "other"] },
  ])("keeps the VSPs of $network, and marks those with an outdated version", async ({ network, hosts }) => {
    const { dispatch, answers } = openWallet({}, { settings: { currentSettings: { network } as never } });
    answers.getAllVSPs = async () => [
      listed("main", { network: "mainnet", ballotdversion: "1.0.9" }),
      listed("test", { ballotdversion: "1.0.9" }),
      listed("other", { network: "", ballotdversion: "1.1.0" }),
      { host: "unknown" } as ListedVSP,
    ];
    const found = (await dispatch(vsp.discoverAvailableVSPs()))!;
    expect(found.map(({ host }) => host).sort()).toEqual(hosts);
    for (const { host, outdated } of found) expect(outdated).toBe(host !== "other");
  });

  it("waits five seconds for a VSP's answer, but without limit for the user's permission", async () => {
    const info = heldCalls<[string], HttpAnswer<VSPInfo>>();
    const { dispatch, getState, answers } = openWallet();
    answers.allowVSPHost = () => new Promise((resolve) => setTimeout(resolve, 60_000));
    answers.getVSPInfo = info.call;
    // The rejection is caught at once and turned into a value, since it happens while the clock is
    // being advanced, before the test awaits it.
    const failure = dispatch(vsp.getVSPInfo("vsp.org")).catch((error) => error);
    // The permission takes 60,000 ms and the timeout starts only after it, so the request fails at
    // 65,000 ms. One millisecond earlier it must still be running.
    await vi.advanceTimersByTimeAsync(64_999);
    expect(getState().vsp.getVSPAttempt).toBe(true);
    await vi.advanceTimersByTimeAsync(1);
    expect(await failure).toEqual({ isTimeout: true, vspHost: "https://vsp.org" });
    const before = getState();
    info.asked[0]!.answer({ status: 200, data: { pubkey: "late", feepercentage: 1 } });
    await vi.advanceTimersByTimeAsync(10_000);
    // Compares the identity of the state object: an answer that arrives after the timeout must not
    // cause any change, not even one to equal values.
    expect(getState()).toBe(before);
  });

  it("returns all VSPs that have a key, whatever the others answer", async () => {
    const { dispatch, getState } = openWallet({ a: { pubkey: "A" }, b: new Error("no"), c: {}, d: "late" });
    const keys = dispatch(vsp.getVSPsPubkeys());
    // The result waits for the slowest VSP: "d" does not answer, so the command ends only when its
    // five seconds are over.
    await vi.advanceTimersByTimeAsync(5000);
    expect(await keys).toMatchObject([{ host: "a", pubkey: "A" }]);
    expect(getAvailableVSPs(getState())!.find(({ host }) => host === "a")?.pubkey).toBe("A");
  });
});

describe("a VSP for the auto-buyer", () => {
  // The outdated VSP is the cheapest on purpose. The failures name 2% as the minimum, not 0.5%,
  // which shows that it is left out before the fees are compared.
  const offers = [
    { ...listed("two", { feepercentage: 2 }), label: "two", value: "two" },
    { ...listed("three", { feepercentage: 3 }), label: "three", value: "three" },
    { ...listed("old", { feepercentage: 0.5 }), label: "old", value: "old", outdated: true },
  ];
  const open = (vsps: Record<string, Told>, availableVSPs = offers) => openWallet(vsps, { vsp: { availableVSPs } });

  // An empty limit is handled like one that is too low. In the first three cases the failure is
  // known from the list alone, so no VSP is contacted. With a limit of 5 both current VSPs qualify
  // and are asked, but one gives no key and the other an error.
  it.each([
    { max: 5, available: [], failure: "The available VSPs list is empty." },
    { max: 1, available: offers, failure: "No VSPs available for that fee rate. (Minimum is currently 2%)" },
    { max: "", available: offers, failure: "No VSPs available for that fee rate. (Minimum is currently 2%)" },
    { max: 5, available: offers, failure: "Fetching VSP info failed." },
  ])("is not found for $max percent: $failure", async ({ max, available, failure }) => {
    const { dispatch, asked } = open({ two: {}, three: new Error("no") }, available);
    await expect(dispatch(vsp.getRandomVSP(max))).rejects.toThrow(failure);
    // Sorted, because the order in which the candidates are tried is random.
    expect(asked.sort()).toEqual(failure.startsWith("Fetching") ? ["three", "two"] : []);
  });

  it("is not taken if it charges more than the public list says", async () => {
    const { dispatch } = open({ two: { pubkey: "2", feepercentage: 90 }, three: { pubkey: "3", feepercentage: 3 } });
    // The list says 2% for "two", but its own answer says 90%. With that answer counted, the
    // cheapest remaining is "three", hence a minimum of 3% in the message.
    const refusal = "No VSPs available for that fee rate. (Minimum is currently 3%)";
    await expect(dispatch(vsp.getRandomVSP(2))).rejects.toThrow(refusal);
    expect(await dispatch(vsp.getRandomVSP(3))).toMatchObject({ host: "three" });
  });

  it("is asked for its key once", async () => {
    const { dispatch, asked } = open({ two: { pubkey: "2" } });
    // Both limits, the text "2.5" and the number 2, admit only "two". The second call must
    // therefore use the key learned by the first.
    for (const max of ["2.5", 2]) expect(await dispatch(vsp.getRandomVSP(max))).toMatchObject({ pubkey: "2" });
    expect(asked).toEqual(["two"]);
  });
});

it("keeps the data of a used VSP, and its position", () => {
  const { dispatch, config } = openWallet();
  config.set("used_vsps", [{ host: "a", pubkey: "A", minVspVersion: "1.0.0" }, { host: "b" }]);
  // The new fields are merged into the entry with the same host, while `minVspVersion` is replaced
  // by the current minimum, here 1.0.0 by 1.1.0. `getRecentlyUpdatedUsedVSPs` later compares the
  // stored version with that minimum, so both must date from the same moment.
  dispatch(vsp.updateUsedVSPs({ host: "a", ballotdversion: "1.2.0" }));
  dispatch(vsp.updateUsedVSPs({ host: "c" }));
  expect(config.values.used_vsps).toEqual([
    { host: "a", pubkey: "A", ballotdversion: "1.2.0", minVspVersion: "1.1.0" },
    { host: "b" },
    { host: "c", minVspVersion: "1.1.0" },
  ]);
});

it("stores the auto-buyer's fee limit in whole percents", () => {
  const { dispatch, config, getState } = openWallet();
  // The limit arrives as text and its fraction is cut off, not rounded: 2.5 becomes 2, both in the
  // configuration and in the state.
  dispatch(vsp.saveAutoBuyerSettings({ atomValue: 5 }, { name: "default" }, "2.5"));
  expect(config.values.autobuyer_settings).toEqual({ balanceToMaintain: 5, account: "default", maxFeePercentage: 2 });
  expect(getState().vsp.maxFeePercentage).toBe(2);
});

describe("the daemon's work with VSPs", () => {
  it.each([
    { what: "from the mixed account", walletLoader: MIXING, accounts: "from 1 to 2" },
    { what: "from the first account without mixing", walletLoader: {}, accounts: "from 0 to 0" },
  ])("is paid $what, with all accounts unlocked", async ({ walletLoader, accounts }) => {
    const { dispatch, log, unlocked } = openWallet({ a: { pubkey: "A" }, b: { pubkey: "B" } }, { walletLoader });
    await dispatch(vsp.processManagedTickets("right"));
    // The VSPs are contacted together, so their two entries are sorted before the comparison.
    // `splice` also removes them, which leaves only the listing of the fee states for the next
    // check.
    expect(log.splice(0, 2).sort()).toEqual([
      `manage a A ${accounts}, unlocked 0,1,2`,
      `manage b B ${accounts}, unlocked 0,1,2`,
    ]);
    expect(log.splice(0)).toEqual(LISTS);
    expect(await dispatch(vsp.processUnmanagedTickets("right", "a", "A"))).toBeNull();
    // An empty passphrase is not an error here: the request goes out with no account unlocked, and
    // the result is null as for a success.
    expect(await dispatch(vsp.processUnmanagedTickets("", "a", "A"))).toBeNull();
    expect(log).toEqual([
      `hand over a A ${accounts}, unlocked 0,1,2`,
      ...LISTS,
      `hand over a A ${accounts}, unlocked `,
      ...LISTS,
    ]);
    expect([...unlocked]).toEqual([]);
  });

  // The two collections overlap without being equal: "new" is in both, "old" only in the recent
  // ones. "solo" is not reported and must stay without a fee state; "not loaded" is in neither
  // collection and must not be added.
  it("updates every ticket on the page, also one that only the overview shows", async () => {
    const ticket = (txHash: string) => ({ txHash, height: 1 }) as NormalizedStakeTransaction;
    const { dispatch, answers, getState } = openWallet(
      {},
      {
        grpc: {
          stakeTransactions: TransactionIndex.empty<NormalizedStakeTransaction>().with([ticket("new")]),
          recentStakeTransactions: [ticket("new"), ticket("old"), ticket("solo")],
        },
      },
    );
    answers.getVSPTicketsByFeeStatus = async () => ({ ticketHashes: ["new", "old", "not loaded"] });
    await dispatch(vsp.getVSPTicketsByFeeStatus(1));
    const { stakeTransactions, recentStakeTransactions } = getState().grpc;
    const fees = (tickets: Iterable<NormalizedStakeTransaction>) =>
      Array.from(tickets, ({ txHash, feeStatus }) => [txHash, feeStatus]);
    expect(fees(stakeTransactions)).toEqual([["new", 1]]);
    expect(fees(recentStakeTransactions)).toEqual([
      ["new", 1],
      ["old", 1],
      ["solo", undefined],
    ]);
  });

  // A failed request for the key must not be remembered as final. The first run gets no key, the
  // second asks again and gets it, and the third reuses it: two requests and two "manage" entries
  // in three runs.
  it("contacts VSPs that were all unreachable the last time", async () => {
    const vsps: Record<string, Told> = { a: new Error("down") };
    const { dispatch, log, asked } = openWallet(vsps);
    await dispatch(vsp.processManagedTickets("right"));
    expect(log.splice(0)).toEqual(LISTS);
    vsps.a = { pubkey: "A" };
    await dispatch(vsp.processManagedTickets("right"));
    await dispatch(vsp.processManagedTickets("right"));
    expect(log.filter((entry) => entry.startsWith("manage"))).toHaveLength(2);
    expect(asked).toHaveLength(2);
  });

  it("continues with the other VSPs when one fails, with the accounts unlocked until the last is done", async () => {
    const { dispatch, answers, log, unlocked } = openWallet({ a: { pubkey: "A" }, b: { pubkey: "B" } });
    const calls = heldCalls<unknown[], Record<string, never>>();
    answers.processManagedTickets = calls.call;
    const outcome = dispatch(vsp.processManagedTickets("right")).catch((error) => error);
    await vi.waitFor(() => expect(calls.asked).toHaveLength(2));
    // The first VSP fails while the second is still working. Locking the accounts now would take
    // them away from the second, so they must still be unlocked a second later.
    calls.asked[0]!.refuse("no coins");
    await vi.advanceTimersByTimeAsync(1000);
    expect([...unlocked].sort()).toEqual([0, 1, 2]);
    calls.asked[1]!.answer({});
    expect(await outcome).toBe("no coins");
    expect([...unlocked]).toEqual([]);
    // The held calls write no log entries, so only the listings remain. They are made although the
    // command failed.
    expect(log).toEqual(LISTS);
  });

  it("fails before any VSP is contacted when the passphrase is wrong", async () => {
    const { dispatch, log, notices } = openWallet({ a: { pubkey: "A" } });
    const wrong = "Error: invalid passphrase";
    await expect(dispatch(vsp.processManagedTickets("wrong"))).rejects.toThrow("invalid passphrase");
    expect(notices()).toEqual([["errors.wrongPassphrase", wrong]]);
    // Unlike `processManagedTickets`, this command returns the error instead of throwing it, and
    // adds no second notice. The empty log shows that the fee states are not listed either.
    expect(String(await dispatch(vsp.processUnmanagedTickets("wrong", "a", "A")))).toBe(wrong);
    expect(notices()).toHaveLength(1);
    expect(log).toEqual([]);
  });

  // When mixing is configured, account 2 is ignored as the payer and the fee comes from account 1.
  it.each([
    { what: "the chosen account", walletLoader: {}, accounts: "from 2 to 2" },
    { what: "the mixed account, whatever was chosen", walletLoader: MIXING, accounts: "from 1 to 2" },
  ])("is retried from $what, and all tickets are checked afterwards, also after a failure", async (row) => {
    const { dispatch, log, answers, notices, getState } = openWallet(
      { a: { pubkey: "A" } },
      { walletLoader: row.walletLoader },
    );
    const retry = { passphrase: "right", vspHost: "x", vspPubkey: "X", account: 2 };
    await dispatch(vsp.syncVSPTicketsRequest(retry));
    // Advancing by zero lets pending work finish without moving the clock, so both retries happen
    // at the same fake time.
    await vi.advanceTimersByTimeAsync(0);
    expect(log.splice(0)).toEqual([`retry x X ${row.accounts}, unlocked 0,1,2`, ...LISTS]);
    answers.syncVSPTickets = () => Promise.reject("no coins");
    // This resolves although the daemon refuses; the failure shows up only as a notice, and no
    // listing follows it directly.
    await dispatch(vsp.syncVSPTicketsRequest(retry));
    expect(notices()).toEqual([["sync.vsp.success"], ["sync.vsp.failed", "no coins"]]);
    expect(log).toEqual([]);
    // Each retry starts a check of all tickets 500 ms later. Since both were made at the same fake
    // time, nothing runs after 499 ms, and one millisecond later there are two entries, one for
    // each retry.
    await vi.advanceTimersByTimeAsync(499);
    expect(isProcessingManaged(getState())).toBe(false);
    await vi.advanceTimersByTimeAsync(1);
    expect(log.filter((entry) => entry.startsWith("manage a A"))).toHaveLength(2);
  });
});

describe("a ticket's status", () => {
  const HOST = "https://vsp.org";
  const ticket = (changes: Partial<NormalizedStakeTransaction> = {}) =>
    ({
      txHash: "ab",
      status: "live",
      feeStatus: 1,
      ticketTx: { vspHost: HOST },
      ...changes,
    }) as NormalizedStakeTransaction;
  // The command reads the address of the second output, so tests pass at least two addresses for a
  // valid ticket.
  const decoded = (...addresses: string[]) => ({
    outputs: addresses.map((address) => ({ decodedScript: { address } })),
  });

  const open = (data: unknown) => {
    const opened = openWallet({ a: { pubkey: "A" } });
    const posted: unknown[] = [];
    Object.assign(opened.answers, {
      validateAddress: async () => ({ accountNumber: 1 }) as AddressValidation,
      // The fake signature contains its own inputs: the address, the message and the accounts
      // unlocked at that moment. The bridge gives it as hexadecimal while the VSP request carries
      // base64, so decoding it with `atob` below also checks the conversion.
      signMessage: async (_service, address, message) => ({
        signature: Buffer.from(`${address} ${message} ${[...opened.unlocked]}`).toString("hex"),
      }),
      getVSPTicketStatus: async ({ host, sig, json }) => {
        posted.push([host, atob(sig!), json]);
        return { status: 200, data: data as VSPTicketStatus };
      },
    } satisfies Partial<WalletBridge>);
    return { ...opened, posted };
  };

  // In each case the VSP confirms the fee. Fee state 3 means that the wallet already knows, and an
  // unmined ticket is neither immature nor live; both leave the wallet's tickets alone.
  it.each([
    { status: "live", feeStatus: 1, isNews: true },
    { status: "live", feeStatus: 3, isNews: false },
    { status: "unmined", feeStatus: 1, isNews: false },
  ] as const)(
    "is signed for, and has the wallet look after a $status ticket of fee state $feeStatus: $isNews",
    async (row) => {
      const { dispatch, posted, log } = open({
        feetxstatus: "confirmed",
        feetxhash: "fee",
        treasurypolicy: { k: "no" },
      });
      const { status, feeStatus, isNews } = row;
      const answer = await dispatch(
        vsp.getVSPTicketStatus("right", ticket({ status, feeStatus }), decoded("to", "back")),
      );
      expect(answer).toMatchObject({ feetxUrl: "https://explorer/tx/fee", treasurypolicy: { k: "no" } });
      // The signed text must equal the JSON of the posted object exactly. The trailing 1 shows
      // that only the account of the signing address was unlocked.
      expect(posted).toEqual([[HOST, 'back {"tickethash":"ab"} 1', { tickethash: "ab" }]]);
      // The update of the wallet runs in the background after the answer was returned, so it needs
      // a chance to start before the log is read.
      await vi.advanceTimersByTimeAsync(0);
      expect(log.some((entry) => entry.startsWith("manage"))).toBe(isNews);
    },
  );

  // Missing parameters are found before anything is signed or posted. Code 0 is a refusal like any
  // other, because the code is compared with undefined; a check for truthiness would let it pass.
  it.each([
    { what: "a ticket without VSP", changes: { ticketTx: {} as never }, failure: "Error: Invalid tx parameter" },
    { what: "no ticket", addresses: ["to"], failure: "Error: Invalid decodedTx parameter" },
    { what: "an empty answer", failure: "Error: Invalid response from the VSP" },
    {
      what: "a refusal",
      data: { code: 9, message: "unknown ticket" },
      failure: "https://vsp.org says: unknown ticket (code: 9)",
    },
    {
      what: "the first kind of refusal",
      data: { code: 0, message: "bad" },
      failure: "https://vsp.org says: bad (code: 0)",
    },
  ])("is not told for $what", async ({ changes, addresses = ["to", "back"], data, failure }) => {
    const { dispatch, notices, posted, getState } = open(data);
    expect(await dispatch(vsp.getVSPTicketStatus("right", ticket(changes), decoded(...addresses)))).toBeUndefined();
    expect(notices()).toEqual([["set.getvspticketstatus.failed", failure]]);
    expect(posted).toHaveLength(failure.includes("parameter") ? 0 : 1);
    expect(getState().vsp.getVSPTicketStatusAttempt).toBe(false);
  });
});

describe("vote choices", () => {
  const failed = (error: string, host: string) => ["set.ballotdvote.single.failed", error, host];

  // Failures are reported after all VSPs are done, in the order of the VSPs. A summary follows
  // only if at least one VSP was reached or none failed: "down" alone gives just its own failure,
  // while an empty list counts as a success.
  it.each<{ what: string; vsps: Record<string, Told>; said: unknown[]; passphrase?: string }>([
    {
      what: "some VSPs",
      vsps: { a: { pubkey: "A" }, slow: "late", keyless: {} },
      said: [
        failed("Error: timeout exceded", "slow"),
        failed("Error: missing pubkey", "keyless"),
        ["set.vote.partial.success"],
      ],
    },
    { what: "no VSP", vsps: { down: new Error("down") }, said: [failed("Error: down", "down")] },
    { what: "all VSPs", vsps: { a: { pubkey: "A" } }, said: [["set.vote.success"]] },
    { what: "none, of none", vsps: {}, said: [["set.vote.success"]] },
    {
      what: "no VSP, for a wrong passphrase",
      vsps: { a: { pubkey: "A" } },
      passphrase: "wrong",
      said: [["errors.wrongPassphrase", "Error: invalid passphrase"]],
    },
  ])("reach $what", async ({ vsps, passphrase = "right", said }) => {
    const { dispatch, getState, notices, log, config, unlocked } = openWallet(vsps, { walletLoader: MIXING });
    const order = Object.keys(vsps).map((host) => ({ ...listed(host), label: host, value: host }));
    const telling = dispatch(vsp.setBALLOTDVoteChoices(passphrase, order));
    // Long enough for "slow" to time out, and well below the 15 seconds for which closing the
    // wallet would wait.
    await vi.advanceTimersByTimeAsync(5000);
    const isRight = passphrase === "right";
    // The result tells whether the VSPs were contacted, not whether they accepted: it is true even
    // when each of them failed.
    expect(await telling).toBe(isRight || undefined);
    expect(notices()).toEqual(said);
    // Only "a" has a key. A VSP is stored as used after the daemon has sent it the choices, so
    // failures leave no entry.
    const isTold = isRight && "a" in vsps;
    expect(log).toEqual(isTold ? ["tell a A from 1 to 2, unlocked 0,1,2"] : []);
    expect(config.values.used_vsps).toEqual(
      isTold ? [{ host: "a", ballotdversion: "1.3.0", minVspVersion: "1.1.0" }] : undefined,
    );
    expect(getState().vsp.setBallotdVoteChoicesRequestAttempt).toBe(false);
    expect([...unlocked]).toEqual([]);
  });

  // The wallet has no tickets here either. The next test shows that a ticket's VSP is enough when
  // the listing fails.
  it("are not sent without a list of VSPs", async () => {
    const { dispatch, answers, notices } = openWallet();
    answers.getAllVSPs = () => Promise.reject("no");
    expect(await dispatch(vsp.setBALLOTDVoteChoices("right"))).toBeUndefined();
    expect(notices()).toEqual([["set.ballotdvote.failed", "INVALID_VSPS"]]);
  });

  const ticketAt = (vspHost: string, txHash: string, status: TicketRecord["status"]) =>
    ({ status, ticket: { vspHost, txHash } }) as TicketRecord;

  it.each([
    { listing: "is forbidden", hosts: ["typed"], getAllVSPs: () => Promise.reject("no") },
    { listing: "has other VSPs", hosts: ["listed", "typed"], getAllVSPs: async () => [listed("listed")] },
  ])("and unpaid fees reach the VSP of a ticket, also when the listing $listing", async ({ hosts, getAllVSPs }) => {
    const { dispatch, answers, notices, log } = openWallet({ typed: { pubkey: "T" }, listed: { pubkey: "L" } });
    answers.getAllVSPs = getAllVSPs;
    // The ticket at "old" has voted, so that VSP has nothing left to vote with and must not be
    // contacted.
    answers.getTickets = async () => [ticketAt("https://typed", "1", "live"), ticketAt("https://old", "2", "voted")];
    // Empties the log and keeps only the hosts that were told the choices or asked to manage
    // tickets; the listings of fee states do not match and vanish.
    const told = () => log.splice(0).flatMap((entry) => /^(?:tell|manage) (\w+)/.exec(entry)?.[1] ?? []);
    await dispatch(vsp.setBALLOTDVoteChoices("right"));
    expect(notices()).toEqual([["set.vote.success"]]);
    expect(told().sort()).toEqual(hosts);
    await dispatch(vsp.processManagedTickets("right"));
    expect(told().sort()).toEqual(hosts);
  });

  it("are sent again to a VSP that was outdated, as long as it has tickets to vote with", async () => {
    const { dispatch, answers, config, notices, log } = openWallet({ a: { pubkey: "A" }, b: { pubkey: "B" } });
    // `getTickets` reads this variable at each call, so assigning it changes tickets 1 and 4
    // between two commands.
    let status: TicketRecord["status"] = "live";
    answers.getTickets = async () => [
      ticketAt("https://a", "1", status),
      ticketAt("https://b", "2", "live"),
      ticketAt("", "3", "live"),
      ticketAt("https://a", "4", status),
      ticketAt("https://a", "5", "missed"),
    ];
    const outdated = { ballotdversion: "1.0.0", minVspVersion: "1.1.0" };
    const updated = () => dispatch(vsp.getRecentlyUpdatedUsedVSPs());
    expect(await updated()).toBeNull();
    // Only "a" qualifies: "b" has live tickets but no stored versions, and "gone" was outdated but
    // is no longer listed.
    config.set("used_vsps", [{ host: "a", ...outdated }, { host: "b" }, { host: "gone", ...outdated }]);
    const groups = await updated();
    expect(groups).toEqual([{ host: "https://a", tickets: ["1", "4"] }]);
    status = "voted";
    expect(await updated()).toEqual([]);

    // The group of "gone" is dropped because no listed VSP matches it, and the choices still go to
    // "a".
    await dispatch(vsp.resendBALLOTDVoteChoices([...groups!, { host: "https://gone", tickets: ["6"] }], "right"));
    expect(log).toEqual(["tell a A from 0 to 0, unlocked 0,1,2"]);
    expect(notices()).toEqual([["set.vote.success"]]);
    // The tickets are live again, so an empty result can only come from the stored version:
    // sending the choices replaced 1.0.0 by 1.3.0, which is not outdated.
    status = "live";
    expect(await updated()).toEqual([]);
  });

  // The last failure takes a detour: `setBALLOTDVoteChoices` does not throw but returns nothing,
  // and the error is then read from the state and thrown again. `toBe` therefore expects the plain
  // text, not an Error object.
  it.each([
    { groups: undefined, failure: "Invalid VSPs parameter" },
    { groups: [{ host: "https://gone", tickets: ["1"] }], failure: "Unknown vsps" },
    { groups: [{ host: "https://a", tickets: ["1"] }], passphrase: "wrong", failure: "Error: invalid passphrase" },
  ])("are not sent again: $failure", async ({ groups, passphrase = "right", failure }) => {
    const { dispatch, getState } = openWallet({ a: { pubkey: "A" } });
    await expect(dispatch(vsp.resendBALLOTDVoteChoices(groups, passphrase))).rejects.toBe(failure);
    expect(getState().vsp).toMatchObject({
      resendBALLOTDVoteChoicesAttempt: false,
      resendBALLOTDVoteChoicesAttemptError: failure,
    });
  });
});
