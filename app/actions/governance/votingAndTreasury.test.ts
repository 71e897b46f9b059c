/** Requests to the block explorer, and the wallet's votes on agendas and treasury spending. */
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { EXTERNALREQUEST_DAZORUV, LIVE } from "#app/constants/quelmont.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import type { VSPInfo } from "#app/helpers/serviceAnswers.ts";
import type { Command, State } from "#app/store/index.ts";
import { eventually } from "#test/eventually.ts";
import { heldCalls, lockedAccounts, openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { createHome, launch, PASSPHRASE } from "#test/page/launch.ts";
import { setAccountsPass } from "../ControlActions.ts";
import { changeWallet } from "../core/walletChanges.ts";
import { getNetworkAttempt } from "../wallet/networkCheck.ts";
import { getAllAgendasAttempt, setVoteChoicesAttempt } from "./agendas.ts";
import { getTreasuryBalance, resetTreasuryBalance, setTreasuryPolicy, setTSpendPolicy } from "./treasury.ts";

// Vitest hoists this call above the imports, so the actions under test get the test bridge from
// the start.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const EXPLORER = "https://explorer.example/api";

/**
 * Opens a fake wallet on testnet that may ask the block explorer; without that permission
 * getTreasuryBalance would drop its answer. The caller's answers are spread last, so they replace
 * the default endpoint if they name it too.
 */
const open = (answers: Partial<WalletBridge> = {}) =>
  openFakeWallet(
    { getServiceEndpoints: () => ({ DAZORUV_URL_TESTNET: EXPLORER }) as never, ...answers },
    {
      settings: {
        currentSettings: { network: "testnet", allowedExternalRequests: [EXTERNALREQUEST_DAZORUV] } as never,
      },
      grpc: { votingService: "voting", balances: [testAccount(0, "default")] },
    },
  );

/** The block explorer's answers by path; any other path fails. */
const explore = (answers: Record<string, unknown>) =>
  vi.stubGlobal("fetch", async (url: string) => {
    // The stub looks answers up by the part after the explorer's address, so the keys begin with a
    // slash.
    const path = url.replace(EXPLORER, "");
    return path in answers ? Response.json(answers[path]) : new Response("", { status: 500 });
  });

// The returned function runs after each test, so neither the fake clock nor a stubbed fetch
// reaches the next one.
beforeEach(() => {
  vi.useFakeTimers();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

it.each<{ what: string; getNetwork: WalletBridge["getNetwork"]; error?: string }>([
  { what: "the chosen one", getNetwork: async () => ({ activeNetwork: 2979310197 }) },
  {
    what: "another one",
    getNetwork: async () => ({ activeNetwork: 3652452601 }),
    error: "Invalid network detected",
  },
  { what: "unknown", getNetwork: () => Promise.reject("14 UNAVAILABLE"), error: "14 UNAVAILABLE" },
])("shows the error page when the wallet's network is not the chosen one: $what", async ({ getNetwork, error }) => {
  const { store, history } = open({ getNetwork });
  await store.dispatch(getNetworkAttempt());
  expect(store.getState().grpc.getNetworkError).toBe(error);
  expect(store.getState().grpc.getNetworkResponse?.networkStr).toBe(error ? undefined : "testnet");
  // The error page comes exactly one second after the failure: at 999 ms the wallet page is still
  // shown, at 1000 ms it is replaced. On the chosen network the same wait must change nothing.
  vi.advanceTimersByTime(999);
  expect(history.location.pathname).toBe("/wallet");
  vi.advanceTimersByTime(1);
  expect(history.location.pathname).toBe(error ? "/walletError" : "/wallet");
});

/**
 * The path under which the explorer reports what the former treasury address still holds.
 */
const TOTALS = `/address/${TestNetParams.TreasuryAddress}/totals`;

// The legacy amount is in coins, the balance in atoms. With eight decimals, 1.1 becomes
// "1.10000000", which without its point reads 110000000; 12 coins and 1 atom give 1200000001. An
// answer without an amount counts as zero, but one that is no number fails the whole request, and
// no balance is stored.
it.each([
  { legacy: { tav_unspent: 0.5 }, balance: 0, atoms: 50_000_000 },
  { legacy: { tav_unspent: 12 }, balance: 1, atoms: 1_200_000_001 },
  { legacy: { tav_unspent: 1e-8 }, balance: 0, atoms: 1 },
  // multiplied by a hundred million, this amount is no whole number in floating point
  { legacy: { tav_unspent: 1.1 }, balance: 0, atoms: 110_000_000 },
  { legacy: { tav_unspent: 4.35 }, balance: 0, atoms: 435_000_000 },
  { legacy: {}, balance: 700, atoms: 700 },
  { legacy: { tav_unspent: "many" }, balance: 700, atoms: undefined },
])("adds the balance of the treasury's former address: $legacy", async ({ legacy, balance, atoms }) => {
  const { store } = open();
  explore({ [TOTALS]: legacy, "/treasury/balance": { balance } });
  await store.dispatch(getTreasuryBalance());
  expect(store.getState().grpc.treasuryBalance).toBe(atoms);
});

it("drops a balance that arrives after the explorer was forbidden", async () => {
  const { store } = open();
  explore({ [TOTALS]: {}, "/treasury/balance": { balance: 5 } });
  // Not awaited, so that the settings change while the request is under way. The action checks the
  // permission only after its second answer, just before it would store the sum.
  const asking = store.dispatch(getTreasuryBalance());
  const settings = { ...store.getState().settings.currentSettings, allowedExternalRequests: [] };
  store.dispatch({ type: "SETTINGS_SAVE", settings });
  store.dispatch(resetTreasuryBalance());
  await asking;
  expect(store.getState().grpc.treasuryBalance).toBeUndefined();
});

it("keeps the old values when the block explorer fails", async () => {
  const { store } = open();
  explore({ "/agendas": [{ name: "one", status: "finished" }], [TOTALS]: {}, "/treasury/balance": { balance: 5 } });
  await store.dispatch(getTreasuryBalance());
  await store.dispatch(getAllAgendasAttempt());
  // Replaces the former stub: the agendas and the former address now answer with status 500. The
  // balance of 6 alone must not replace the 5, because the sum needs both answers.
  explore({ "/treasury/balance": { balance: 6 } });
  await store.dispatch(getTreasuryBalance());
  await store.dispatch(getAllAgendasAttempt());
  expect(store.getState().grpc).toMatchObject({ treasuryBalance: 5, allAgendas: [{ name: "one" }] });
});

// The args are what the wallet must receive, with the voting service of the open wallet first. The
// flag completes the name of the state field that tells whether a request is running.
it.each<{ call: keyof WalletBridge; args: unknown[]; vote: Command; flag: "Treasury" | "TSpend" }>([
  {
    call: "setTreasuryPolicy",
    args: ["voting", "key", "yes"],
    vote: setTreasuryPolicy("key", "yes", "pass"),
    flag: "Treasury",
  },
  {
    call: "setTSpendPolicy",
    args: ["voting", "hash", "no"],
    vote: setTSpendPolicy("hash", "no", "pass"),
    flag: "TSpend",
  },
])("$call unlocks the accounts, and locks them again also after a failure", async ({ call, args, vote, flag }) => {
  const events: unknown[] = [];
  // Switched on between the two votes, so that success and failure run in the same store.
  let isRefused = false;
  const { store } = open({
    unlockAccount: async (_service, passphrase) => events.push(`unlock with ${passphrase}`) as never,
    lockAccount: async () => {
      events.push("lock");
      return true;
    },
    // The order of unlocking, voting and locking has to hold even when the accounts can't be
    // listed.
    getAccounts: () => Promise.reject("no listing"),
    // With empty lists, the search for the new policy finds nothing, so a refused vote can't pass
    // for a stored one.
    getTreasuryPolicies: async () => ({ policiesList: [] }),
    getTSpendPolicies: async () => ({ policiesList: [] }),
    // The table names the method to replace; it records its arguments before it may fail, so a
    // refused call shows up among the events too.
    [call]: async (...given: unknown[]) => {
      events.push(given);
      if (isRefused) throw "refused";
    },
  });
  const notices = () => store.getState().snackbar.messages.map(({ type }) => type);
  await store.dispatch(vote);
  expect(events).toEqual(["unlock with pass", args, "lock"]);
  expect(notices().at(-1)).toBe("Success");
  isRefused = true;
  await store.dispatch(vote);
  // Skips the three events of the first vote. The lock at the end shows that a refusal doesn't
  // leave the accounts unlocked.
  expect(events.slice(3)).toEqual(["unlock with pass", args, "lock"]);
  expect(notices().at(-1)).toBe("Error");
  expect(store.getState().grpc[`set${flag}PolicyRequestAttempt`]).toBe(false);
});

it.each<{ call: keyof WalletBridge; vote: Command }>([
  { call: "setAgendaVote", vote: setVoteChoicesAttempt("agenda", "yes", "right") },
  { call: "setTreasuryPolicy", vote: setTreasuryPolicy("key", "yes", "right") },
])("a wallet that is closed during $call still tells the VSPs", async ({ call, vote }) => {
  const events: string[] = [];
  // Holds the wallet's answer back until the test gives it, which leaves time to ask for the
  // closing in between.
  const { call: answerLater, asked } = heldCalls<unknown[], object>();
  const { store } = open({
    [call]: answerLater,
    ...lockedAccounts([testAccount(0, "default")]).answers,
    getVoteChoices: async () => ({ version: 1, votebits: 1, choicesList: [] }),
    getTreasuryPolicies: async () => ({ policiesList: [] }),
    // One live ticket with a VSP host, so that there is a VSP to tell.
    getTickets: async () => [{ ticket: { vspHost: "https://vsp.example", txHash: "ticket" }, status: LIVE }] as never,
    getVSPInfo: async () => ({ status: 200, data: { pubkey: "key" } as VSPInfo }),
    allowVSPHost: async () => {},
    setBallotdAgendaChoices: async () => events.push("VSP told") as never,
  });
  void store.dispatch(vote);
  // Advancing by 0 ms lets the pending promises run, so the vote has reached the wallet before the
  // closing is requested. Otherwise there would be no held call to answer below.
  await vi.advanceTimersByTimeAsync(0);
  // The closing has to wait, because storeVote holds the wallet open until the vote is stored and
  // the message to the VSPs has been started.
  void store.dispatch(changeWallet(async () => events.push("closed")));
  asked[0]!.answer({});
  await vi.advanceTimersByTimeAsync(0);
  expect(events).toEqual(["VSP told", "closed"]);
});

it("a vote whose answer never comes is found before a newer one replaces it", async () => {
  const choices: string[] = [];
  const { store } = open({
    // The first call never answers, the second one does at once.
    setAgendaVote: (_service, _agendaId, choiceId) => {
      choices.push(choiceId);
      return choices.length > 1 ? Promise.resolve({ votebits: 1 }) : new Promise(() => {});
    },
    // Like a wallet, it knows only the newest choice. If "no" were sent before the lost "yes" had
    // been looked up, that lookup would find "no", and the first vote would seem to have failed.
    getVoteChoices: async () => ({
      version: 1,
      votebits: 1,
      choicesList: [{ agendaId: "agenda", choiceId: choices.at(-1)! }] as never,
    }),
    getTickets: async () => [],
  });
  // Both votes are dispatched at once; their order comes from the queue in storeVote.
  const votes = ["yes", "no"].map((choiceId) => store.dispatch(setVoteChoicesAttempt("agenda", choiceId, "right")));
  // A minute of fake time is enough for the first vote to stop waiting for its answer and look for
  // its choice.
  await vi.advanceTimersByTimeAsync(60_000);
  await Promise.all(votes);
  expect(choices).toEqual(["yes", "no"]);
});

it("loads the votes of a wallet that opens, and keeps new ones", async () => {
  // This test runs with launched programs, which don't follow a fake clock.
  vi.useRealTimers();
  vi.spyOn(console, "error").mockReturnValue();
  const home = await createHome();
  onTestFinished(home.remove);
  const page = launch(home);
  await page.create("voter");
  await page.openWallet();
  const { dispatch, getState } = page.store;
  // Waits until the named part of the state is loaded, and returns it. It accepts any value that
  // is there, so a check for a changed value must itself be repeated.
  const answer = <Name extends keyof State["grpc"]>(name: Name) =>
    eventually(() => {
      const found = getState().grpc[name];
      expect(found).toBeDefined();
      return found!;
    });
  expect(await answer("getNetworkResponse")).toMatchObject({ networkStr: "testnet" });
  const [agenda] = (await answer("getAgendasResponse")).agendasList;
  const isSet = (choiceId: string) => ({ agendaId: agenda!.id, choiceId });
  expect(await answer("getVoteChoicesResponse")).toContainEqual(expect.objectContaining(isSet("abstain")));
  // each vote is stored, but the daemon's answer is lost
  const lose = (call: string) => home.control.loseNextAnswer({ program: "vavidurid", call });
  await lose("SetVoteChoices");
  await dispatch(setVoteChoicesAttempt(agenda!.id, "yes", PASSPHRASE));
  await eventually(async () =>
    expect(await answer("getVoteChoicesResponse")).toContainEqual(expect.objectContaining(isSet("yes"))),
  );

  // Treasury votes are set while the accounts are unlocked, so the accounts get their passphrase
  // first.
  await dispatch(setAccountsPass(PASSPHRASE));
  const [key] = TestNetParams.CvKeys;
  await lose("SetTreasuryPolicy");
  await dispatch(setTreasuryPolicy(key!, "no", PASSPHRASE));
  // Repeated, because setPolicy reloads the policies in the background and doesn't wait for them.
  await eventually(async () => expect(await answer("getTreasuryPoliciesResponse")).toEqual([{ key, policy: "no" }]));
  // The spend to vote on comes from the wallet's own list, which is loaded when the wallet opens.
  const { hash } = (await answer("getTSpendPoliciesResponse"))[0]!;
  await lose("SetTSpendPolicy");
  await dispatch(setTSpendPolicy(hash, "yes", PASSPHRASE));
  await eventually(async () => expect(await answer("getTSpendPoliciesResponse")).toEqual([{ hash, policy: "yes" }]));
});

it("does not tell the VSPs about a vote that the wallet refused", async () => {
  const { store } = open({ setAgendaVote: () => Promise.reject("refused") });
  await store.dispatch(setVoteChoicesAttempt("agenda", "yes", "pass"));
  const { grpc, snackbar } = store.getState();
  expect(grpc.setVoteChoicesRequestAttempt).toBe(false);
  // The refusal is the only notice. In storeVote the VSPs' turn comes only after the vote is
  // stored, so a rejected one ends there.
  expect(snackbar.messages.map(({ values }) => values)).toEqual([{ originalError: "refused" }]);
});
