/**
 * Opens, creates and closes wallets from the page's launch on, with the simulated daemons. The start-up state machine
 * drives each step.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { DEX_ACCOUNT, ENABLE_DEX, WALLET_CREATED_AS_NEW } from "#app/constants/config.ts";
import { ticketPrice, walletRPCVersion } from "#app/selectors/index.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE, pause } from "#test/page/launch.ts";
import { unlockAllAcctAndExecFn } from "../accounts/accountLocks.ts";
import { getNextAccountAttempt } from "../accounts/accountNames.ts";
import { setAccountsPass } from "../accounts/accountPassphrases.ts";
import { createWallet, startWallet } from "../DaemonActions.ts";
import { cancelCreateWallet, closeWalletRequest, openWalletAttempt } from "../WalletLoaderActions.ts";

// Vitest moves this call above the imports, so the commands imported here get the simulated bridge
// too.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * Set by the `beforeEach` of each `describe` block and removed after each test. Pages launched
 * within one test share it, which is how a later page finds the wallets, settings and daemons of
 * an earlier one.
 */
let home: Home;
beforeEach(() => {
  // Many tests provoke failures on purpose, and their messages would only fill the output.
  vi.spyOn(console, "error").mockReturnValue();
});
afterEach(() => home.remove());

/** Creates a wallet, calls a function while it is open, and closes it. */
const prepare = async (name: string, work: (page: Launched) => unknown = () => {}, seed?: string) => {
  const page = launch(home);
  // Resolves to the wallet's seed, which `prepare` returns so that a test can restore the same
  // wallet under another name.
  const used = await page.create(name, seed);
  await page.openWallet();
  await work(page);
  // Awaited because the closing also stops the daemon: the next page launched in this home must
  // start from the choice of a wallet and not find one that is still open.
  await page.store.dispatch(closeWalletRequest());
  return used;
};

/**
 * Keeps the order of the balances in the state, so the tests can compare the whole list and also
 * notice an account that should be locked.
 */
const unlockedIn = ({ store }: Launched) =>
  store
    .getState()
    .grpc.balances.filter(({ unlocked }) => unlocked)
    .map(({ accountName }) => accountName);

describe("in SPV mode", () => {
  beforeEach(async () => {
    home = await createHome();
  });

  it("creates a wallet, closes it and opens it again", async () => {
    await prepare("first", (page) => {
      // A creation passes `preStart` twice: once at the launch, and again before the new wallet is
      // started. An existing wallet, opened below, goes from `choosingWallet` straight to
      // `startingWallet`.
      expect(page.states.join(" ")).toBe(
        "preStart choosingWallet preCreateWallet creatingWallet preStart startingWallet syncingRPC settingUpWallet",
      );
      expect(page.store.getState().walletLoader.synced).toBe(true);
    });
    const page = launch(home);
    // no external service answers, and the previous wallet belonged to a device
    vi.stubGlobal("fetch", () => new Promise(() => {}));
    // Dispatched before the wallet is chosen, because opening a wallet that isn't on a device has
    // to clear what the previous one left.
    page.store.dispatch({ type: "TRZ_TREZOR_ENABLED" });
    await page.choose("first");
    await page.openWallet();
    expect(page.states.join(" ")).toBe("preStart choosingWallet startingWallet syncingRPC settingUpWallet");
    expect(page.store.getState().trezor.enabled).toBe(false);
    // `fetch` never settles here, so the statistics arrive only if they don't wait for an outside
    // answer.
    await eventually(() => expect(page.store.getState().statistics.dailyBalances).toHaveLength(15));
  });

  it("keeps the wallet open when the page is reloaded", async () => {
    const page = launch(home);
    await page.create("mine");
    await page.openWallet();
    // the bridge's connections close with the page
    page.store.dispatch({ type: "SESSION_ENDED" });
    // The first page ended only its session and didn't close the wallet, so the daemon still runs.
    // The new page therefore skips `choosingWallet` and returns to the same wallet.
    const reloaded = launch(home);
    await reloaded.openWallet();
    expect(reloaded.states.join(" ")).toBe("preStart startingWallet syncingRPC settingUpWallet");
    expect(reloaded.store.getState().walletLoader.selectedWallet?.value.wallet).toBe("mine");
  });

  it("locks the accounts that a reloaded page has left unlocked, unless the exchange needs them", async () => {
    const page = launch(home);
    await page.create("mine");
    await page.openWallet();
    const { dispatch } = page.store;
    await dispatch(setAccountsPass(PASSPHRASE));
    await dispatch(getNextAccountAttempt(PASSPHRASE, "trading"));
    // Names the account that the exchange uses. Only this entry in the wallet's configuration
    // distinguishes "trading" from "default" when the reloaded page locks the accounts.
    page.wallet.getWalletCfg(true, "mine").set(DEX_ACCOUNT, "trading");
    // the user is looking at the confirmation of a signature
    const signing = dispatch(unlockAllAcctAndExecFn(PASSPHRASE, () => new Promise(() => {})));
    // The function never settles, so the accounts stay unlocked. Nobody awaits the command, and
    // without this handler its rejection at the end of the session would count as unhandled and
    // fail the run.
    signing.catch(() => {});
    // The session may end only after both accounts are unlocked; otherwise the reloaded page would
    // have nothing to lock and the test would prove nothing.
    await eventually(() => expect(unlockedIn(page)).toEqual(["default", "trading"]));
    dispatch({ type: "SESSION_ENDED" });

    const reloaded = launch(home);
    await reloaded.openWallet();
    await eventually(() => expect(unlockedIn(reloaded)).toEqual(["trading"]));
  });

  it("shows another seed after a reload only when no daemon can still create the wallet from the first one", async () => {
    const page = launch(home);
    await page.reaches("choosingWallet");
    const value = { wallet: "mine", isNew: true };
    // Starts a daemon for the new wallet but writes no database: that would need
    // `createWalletRequest` with a seed.
    await page.store.dispatch(createWallet({ label: "mine", network: "testnet", finished: false, value }));
    page.store.dispatch({ type: "SESSION_ENDED" });
    // Wraps the real stop, so the call is counted and the daemon still exits. Once the creation
    // screen is reached, the daemon that could have used the first seed must be gone.
    const stop = vi.fn(home.daemons.stop);
    const reloaded = launch(home, { answers: { "stop-wallet": stop } });
    await reloaded.reaches("creatingWallet");
    expect(stop).toHaveBeenCalledOnce();
  });

  // The two cases take different ways through `findCreated`. A running daemon can tell by
  // `openWallet` that the wallet exists; after an exit, the list of wallets has to show it as
  // finished.
  it.each([
    { what: "still runs", end: async () => {} },
    { what: "has exited", end: () => home.daemons.stopped() },
  ])("opens a new wallet although the answer to its creation was lost, when the daemon $what", async ({ end }) => {
    const page = launch(home);
    // Taken before the method is replaced, as the replacement calls it.
    const { createWallet: creating } = page.wallet;
    page.wallet.createWallet = async (...args) => {
      await home.control.loseNextAnswer({ program: "vavidurid", call: "CreateWallet" });
      // `finally` waits for `end` before it passes the failure on, so the daemon has already
      // exited when the page starts to look for the wallet.
      await creating(...args).finally(end);
    };
    await page.create("mine");
    await page.openWallet();
    // `createWalletRequest` deletes this entry only after the creation counts as successful, so
    // its absence shows that the lost answer wasn't taken for a failure.
    expect(home.configOf("mine")).not.toHaveProperty(WALLET_CREATED_AS_NEW);
  });

  it("opens a wallet that was created while the page reloaded", async () => {
    const page = launch(home);
    await page.create("mine");
    await page.openWallet();
    // Restores the state in which a page is left when it reloads after the database was written
    // but before `createWalletRequest` deleted the entry.
    page.wallet.getWalletCfg(true, "mine").set(WALLET_CREATED_AS_NEW, true);
    page.store.dispatch({ type: "SESSION_ENDED" });
    const reloaded = launch(home);
    await reloaded.openWallet();
    expect(home.configOf("mine")).not.toHaveProperty(WALLET_CREATED_AS_NEW);
  });

  it("opens a wallet with its balances and the ticket price, also when they can't be read at first", async () => {
    await prepare("mine");
    // Each entry refuses one call: the first three reads of the balances and the first two of the
    // ticket price. Opening must outlast these, whereas the twelve refused reads in a later test
    // make it fail.
    for (const call of ["Balance", "Balance", "Balance", "TicketPrice", "TicketPrice"])
      await home.control.refuseNext({ program: "vavidurid", call }, "out of order");
    const page = launch(home);
    await page.choose("mine");
    await page.openWallet();
    expect(page.store.getState().grpc.balances).not.toHaveLength(0);
    await eventually(() => expect(ticketPrice(page.store.getState())).toBeGreaterThan(0));
  });

  it("loads the votes also when the daemon's voting service answers late", async () => {
    await prepare("slow");
    const page = launch(home);
    // Kept from before the spy, which calls it as soon as `connect` releases the promise.
    const { getVotingService } = page.wallet;
    let connect = () => {};
    const isAsked = new Promise<void>((resolve) => {
      connect = resolve;
    });
    vi.spyOn(page.wallet, "getVotingService").mockImplementation((...args) =>
      isAsked.then(() => getVotingService(...args)),
    );
    await page.choose("slow");
    await page.openWallet();
    const services = () => page.store.getState().grpc;
    // The start of the services has to finish while the voting service is still held back. Only
    // then is it released, so the vote choices can't have come with the first attempt.
    await eventually(() => expect(services().startWalletServiceAttempt).toBe(false));
    connect();
    await eventually(() => expect(services().getVoteChoicesResponse).toBeDefined());
  });

  it("opens and closes a wallet whose exchange client never starts", async () => {
    // Written while the wallet is open; the page launched next reads it and tries to start the
    // exchange client.
    await prepare("trading", ({ wallet }) => wallet.getWalletCfg(true, "trading").set(ENABLE_DEX, true));
    const stopExchange = vi.fn(() => true);
    // The start stays pending for the whole test. Closing must neither wait for it nor leave out
    // the stop because the client never reported that it runs.
    const page = launch(home, {
      answers: { "start-dex": () => new Promise(() => {}), "stop-dex": stopExchange, "logout-dex": false },
    });
    await page.choose("trading");
    await page.openWallet();
    await eventually(() => expect(page.store.getState().dex.startAttempt).toBe(true));
    await page.store.dispatch(closeWalletRequest());
    expect(stopExchange).toHaveBeenCalledOnce();
  });

  it("stores a restored wallet's advanced options for its next starts", async () => {
    const page = launch(home);
    await page.reaches("choosingWallet");
    const value = { wallet: "old", isNew: false, gapLimit: 40, disableCoinTypeUpgrades: true };
    await page.store.dispatch(createWallet({ label: "old", network: "testnet", finished: false, value }));
    // Checked without opening the wallet: `createWallet` alone must have stored the options, here
    // `gapLimit` 40 as `gaplimit` 40.
    expect(home.configOf("old")).toMatchObject({ gaplimit: 40, disable_coin_type_upgrades: true });
  });

  it("asks for the public passphrase until it is right", async () => {
    await prepare("guarded", ({ wallet, store }) =>
      wallet.changePassphrase(store.getState().grpc.walletService!, "", "public", false),
    );
    const page = launch(home);
    await page.choose("guarded");
    await page.reaches("walletPubpassInput");
    // Rejects with the name of the failure, not with an `Error`. The wallet stays openable, and
    // the next line tries again with the right passphrase.
    await expect(page.store.dispatch(openWalletAttempt("wrong", true))).rejects.toBe("OPENWALLET_FAILED_INPUT");
    await page.store.dispatch(openWalletAttempt("public", true));
    page.send({ type: "CONTINUE" });
    await page.openWallet();
  });

  it("discovers the accounts of a restored wallet, with the passphrase that its user enters", async () => {
    const seed = await prepare("original");
    const restoring = launch(home);
    // the application exits before the first synchronisation
    await restoring.create("restored", seed);
    await home.daemons.stopped();
    expect(home.configOf("restored").discoveraccounts).toBe(false);

    const page = launch(home);
    await page.choose("restored");
    await page.reaches("walletDiscoverAccountsPassInput");
    page.send({ type: "SETPASSPHRASE", passPhrase: "wrong" });
    // The wrong passphrase is noticed only during the synchronisation. Waiting for that state
    // first shows that the passphrase was tried and that the input below is a new request.
    await page.reaches("syncingRPC");
    await page.reaches("walletDiscoverAccountsPassInput");
    page.send({ type: "SETPASSPHRASE", passPhrase: PASSPHRASE });
    await page.openWallet();
    expect(home.configOf("restored").discoveraccounts).toBe(true);
    expect(page.store.getState().walletLoader.discoverAccountsComplete).toBe(true);
  });

  it("cancels a creation, continues it later, and never deletes a finished wallet", async () => {
    await prepare("finished");
    const page = launch(home);
    const draft = { label: "draft", network: "testnet", finished: false, value: { wallet: "draft", isNew: true } };
    // `map` dispatches both creations before either has finished. Both must resolve to the same
    // draft, and the second must not fail because of the first.
    const both = [createWallet(draft), createWallet(draft)].map((creating) => page.store.dispatch(creating));
    expect(await Promise.all(both)).toEqual([draft, draft]);
    // The draft wasn't cancelled, so the new page continues with its creation and still knows that
    // the wallet is new.
    const again = launch(home);
    await again.reaches("creatingWallet");
    expect(again.context().createWalletRef?.getSnapshot().context.isNew).toBe(true);
    await again.store.dispatch(cancelCreateWallet());
    expect(home.wallets()).toEqual(["finished"]);

    const finished = { ...draft, value: { wallet: "finished" } };
    await expect(again.store.dispatch(createWallet(finished))).rejects.toBe("Error creating wallet");
    // Makes "finished" the wallet that the daemon state names, so the cancellation below aims at
    // it. Its database must keep its directory from being deleted.
    await again.store.dispatch(startWallet(finished));
    await again.store.dispatch(cancelCreateWallet());
    expect(home.wallets()).toEqual(["finished"]);
  });

  // One refusal is enough for the first three steps. Reading the balances is repeated, so it needs
  // more refusals in a row before opening gives up.
  it.each([
    { step: "OpenWallet", times: 1 },
    { step: "SpvSync", times: 1 },
    { step: "NextAddress", times: 1 },
    { step: "Balance", times: 12 },
  ])(
    "after $step has failed $times times closes the wallet, shows the error and doesn't retry",
    async ({ step, times }) => {
      await prepare("unlucky");
      const page = launch(home);
      for (let i = 0; i < times; i++)
        await home.control.refuseNext({ program: "vavidurid", call: step }, "out of luck");
      await page.choose("unlucky");
      await eventually(() => expect(String(page.context().error)).toContain("out of luck"));
      expect(page.context()).toMatchObject({ selectedWallet: undefined, passPhrase: undefined });
      expect(home.daemons.running()).toBeUndefined();
      // Leaves time for an unwanted retry to begin before the state is checked.
      await pause(50);
      await page.reaches("choosingWallet");

      // The failure must leave nothing behind that hinders a second attempt on the same page.
      await page.choose("unlucky");
      await page.openWallet();
    },
  );

  it("closes a wallet whose daemon has an incompatible version, and shows that version", async () => {
    await prepare("outdated");
    const page = launch(home);
    const version = { major: 9, minor: 0, patch: 0, prerelease: "", buildMetadata: "", versionString: "9.0.0" };
    vi.spyOn(page.wallet, "getVersionResponse").mockResolvedValue(version);
    await page.choose("outdated");
    await eventually(() => expect(page.context().error).toContain("wallet 9.0.0"));
    // This path is one of those in `needsNoWallet`, so closing the unfinished wallet leaves the
    // page as it is.
    expect(page.history.location.pathname).toBe("/invalidRPCVersion");
    expect(walletRPCVersion(page.store.getState())).toBe("9.0.0");
    expect(home.daemons.running()).toBeUndefined();
    expect(page.wallet.getSelectedWallet()).toBeNull();
  });
});

describe("with a full node", () => {
  beforeEach(async () => {
    home = await createHome({ spv_mode: false });
  });

  it("opens a wallet, also when the first stream is interrupted, and stays synchronised afterwards", async () => {
    const page = launch(home);
    await page.create("mine");
    const lose = () => home.control.loseStream({ program: "vavidurid", call: "RpcSync" });
    // The stream can be lost only while it runs, and the fetching of headers shows that it does.
    await eventually(() => expect(page.store.getState().walletLoader.syncFetchHeadersAttempt).toBe(true));
    await lose();
    await page.openWallet();
    // `syncingRPC` appears once, so the interrupted stream was replaced within that state and the
    // start-up didn't begin anew.
    expect(page.states.join(" ")).toBe(
      "preStart startingDaemon connectingDaemon syncingDaemon checkingNetworkMatch choosingWallet preCreateWallet " +
        "creatingWallet preStart startingWallet syncingRPC settingUpWallet",
    );

    // Kept to be compared by identity: a different call in the state proves that a new stream has
    // replaced the lost one, while `synced` must not fall back to false.
    const { syncCall } = page.store.getState().walletLoader;
    await lose();
    await eventually(() => expect(page.store.getState().walletLoader.syncCall).not.toBe(syncCall));
    expect(page.store.getState().walletLoader.synced).toBe(true);
  });

  it("restarts a node that has exited, and then opens the wallet", async () => {
    await prepare("mine");
    const page = launch(home);
    await page.reaches("choosingWallet");
    // Stopped after the page has reached the choice, so the page learns of it only when it tries
    // to synchronise the wallet.
    await home.node.stop();
    await page.choose("mine");
    // The first choice must have been acted on before the second one is made. It fails in
    // `syncingRPC`, the machine runs through the node's start again, and the wallet is then chosen
    // anew.
    await eventually(() => expect(page.states).toContain("startingWallet"));
    await page.choose("mine");
    await page.openWallet();
    expect(page.states.join(" ")).toMatch(
      /syncingRPC preStart startingDaemon connectingDaemon syncingDaemon checkingNetworkMatch choosingWallet/,
    );
  });

  it("uses the node from the command line instead of the settings, also for a wallet created in this run", async () => {
    // Contradicts the command line on purpose: if the setting won, the page would skip the node
    // and `isSPV` would be true.
    home.settings.set("spv_mode", true);
    const remote = await home.node.start(true);
    const cli = {
      rpcPresent: true,
      rpcUser: remote.rpc_user,
      rpcPass: remote.rpc_pass,
      rpcCert: remote.rpc_cert,
      rpcHost: remote.rpc_host,
      rpcPort: remote.rpc_port,
    };
    const page = launch(home, { cli });
    await page.create("mine");
    await page.openWallet();
    // `startingDaemon` is missing, as the page connects to a node that already runs. The second
    // `preStart`, after the creation, must not return to the settings either.
    expect(page.states.join(" ")).toBe(
      "preStart connectingDaemon syncingDaemon checkingNetworkMatch choosingWallet preCreateWallet " +
        "creatingWallet preStart startingWallet syncingRPC settingUpWallet",
    );
    expect(page.store.getState().daemon.daemonRemote).toBe(true);
    expect(page.context().isSPV).toBeFalsy();
  });

  it.each([
    { isAdvanced: false, state: "daemonError", path: "/error" },
    { isAdvanced: true, state: "startAdvancedDaemon", path: "/getstarted/initial" },
  ])("shows why the node does not start: advanced mode $isAdvanced opens $path", async (expected) => {
    const failure = new Error("no space");
    const startNode = () => Promise.reject(failure);
    const cli = expected.isAdvanced ? { daemonStartAdvanced: true as const } : {};
    const page = launch(home, { cli, answers: { "start-daemon": startNode } });
    // In advanced mode the node is started only after the user continues. The error is awaited
    // first because the expected state is the one the page was in before, so reaching it alone
    // would prove nothing.
    if (expected.isAdvanced) {
      await page.reaches("startAdvancedDaemon");
      page.send({ type: "CONTINUE" });
      await eventually(() => expect(page.context().error).toBe(failure));
    }
    await page.reaches(expected.state);
    await eventually(() => expect(page.history.location.pathname).toBe(expected.path));
  });
});
