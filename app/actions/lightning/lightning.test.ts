/** Uses a wallet's Lightning node from its first start on, with the simulated daemon behind the real bridge. */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { UNIT_DIVISOR as COIN } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { PEERS, type Peer, requestOf } from "#simnet/zerira/peers.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE } from "#test/page/launch.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import { setAccountsPass } from "../ControlActions.ts";
import * as lightning from "../LNActions.ts";
import { closeWalletRequest } from "../wallet/walletClosing.ts";

// Vitest hoists this call above the imports, so the actions imported at the top already get the
// test bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * Matches the start of the alias. A name that fits no peer gives undefined despite the type, and
 * shows up only when the peer is used.
 */
const find = (name: string): Peer => PEERS.find(({ alias }) => alias.startsWith(name))!;
const [alder, willow, yew] = ["Alder", "Willow", "Yew"].map(find) as [Peer, Peer, Peer];

/**
 * One wallet and one node serve the whole file. The tests run in order and build on each other:
 * the first leaves the node running, and later ones rely on its account and coins.
 */
let home: Home;
let page: Launched;

const ln = () => page.store.getState().ln;
/** The ids of the notices since the last call, without those about the wallet itself. */
const notices = () => {
  const { messages } = page.store.getState().snackbar;
  // Emptying the list after reading it makes each call a checkpoint: a later expectation can't be
  // met by an older notice.
  page.store.dispatch({ type: "SNACKBAR_DISMISS_MESSAGES", newMessages: [] });
  return messages.flatMap(({ message }) => ("id" in message && /^(ln|errors)\./.test(message.id) ? [message.id] : []));
};

const openWallet = async (name: string) => {
  await page.create(name);
  await page.openWallet();
  await page.store.dispatch(setAccountsPass(PASSPHRASE));
};

/**
 * Without an account, the start takes the number stored in the wallet's configuration, so this
 * works only after an earlier start has succeeded.
 */
const start = (account?: Parameters<typeof lightning.startZerira>[2], backup?: string) =>
  page.store.dispatch(lightning.startZerira(PASSPHRASE, false, account, backup));

/** Sends coins from another wallet to the node's account. */
const fund = async (coins: number) => {
  // Needs a connected node, because the address comes from its own client. Amounts are in whole
  // coins here and become atoms on the way.
  await home.control.pay(await page.ln.newAddress(ln().client!), coins * COIN);
  await home.control.mine();
};

const openChannel = async ({ key, address }: Peer, coins: number, pushed = 0) => {
  await page.store.dispatch(lightning.openChannel(`${key}@${address}`, coins * COIN, pushed * COIN));
  // Read before mining, to pick out this channel by its channel point when others are in the list
  // too.
  const { recentlyOpenedChannel } = ln();
  await home.control.mine(2);
  return eventually(() => {
    const channel = ln().channels.find(({ channelPoint }) => channelPoint === recentlyOpenedChannel);
    if (!channel) throw new Error("the channel is not in the list");
    return channel;
  });
};

beforeEach(shortenPauses);
beforeAll(async () => {
  home = await createHome();
  page = launch(home);
  await openWallet("mine");
});
afterAll(() => home.remove());

it("shows why the start failed, and reuses the account that the failed start created", async () => {
  // Creating the account is the one step whose error passes through the start unchanged, so this
  // call rejects where the later failures only leave notices.
  await expect(
    page.store.dispatch(lightning.startZerira("wrong", false, lightning.CREATE_LN_ACCOUNT)),
  ).rejects.toThrow();
  expect(notices()).toEqual(["errors.wrongPassphrase"]);
  // Nothing is stored yet and no account is given, so the account is null and the start fails
  // before a daemon is launched.
  await start();
  expect(notices()).toEqual(["ln.ntf.startZeriraFailed"]);
  expect(ln()).toMatchObject({ active: false, startAttempt: false });

  // By now the account is created and the daemon launched. The refusal doesn't say that the node
  // is still starting, so the connection isn't tried again and the start fails at that stage.
  await home.control.refuseNext({ program: "zerira", call: "NewAddress" }, "out of addresses");
  await start(lightning.CREATE_LN_ACCOUNT);
  expect(notices()).toEqual(["ln.ntf.connectFailed"]);
  // The settings are written only after the daemon has come up, so a failed connection must leave
  // no trace of a Lightning wallet.
  expect(home.configOf("mine").ln_wallet_exists).toBeFalsy();

  const config = page.wallet.getWalletCfg(true, "mine");
  const set = () => {
    throw new Error("ENOSPC: no space left on device");
  };
  // Reading the settings still works and only writing throws. The start therefore gets through
  // every stage and fails at the very last step, with the daemon running and its clients
  // connected.
  const fullDisk = vi.spyOn(page.wallet, "getWalletCfg").mockReturnValue({ ...config, set });
  await start(lightning.CREATE_LN_ACCOUNT);
  fullDisk.mockRestore();
  expect(notices()).toEqual(["ln.ntf.startZeriraFailed"]);
  expect(ln()).toMatchObject({ active: false, startAttempt: false });
  // No credentials means that the daemon was stopped as well, not just forgotten by the store.
  expect(await page.ln.zeriraCreds()).toBeUndefined();

  await start(lightning.CREATE_LN_ACCOUNT);
  expect(notices()).toEqual([]);
  expect(ln()).toMatchObject({ active: true, exists: true, startupStage: undefined });
  // Account 1 is the one left by the start that failed to connect. It is found by its name among
  // the balances; creating it a second time would fail.
  expect(home.configOf("mine")).toMatchObject({ ln_wallet_exists: true, ln_account: 1 });
});

it("keeps its connections when a rescan loads the wallet's data again", async () => {
  const before = ln();
  // The check returns early for an active node. Without that it would announce a new start attempt
  // and load everything again.
  await page.store.dispatch(lightning.checkLnWallet());
  expect(ln()).toMatchObject({ client: before.client, active: true, startAttempt: false });
});

it("starts only with its own wallet's passphrase", async () => {
  const { address, port, certPath, macaroonPath } = (await page.ln.zeriraCreds())!;
  // Opened without the macaroon, so the daemon answers with gRPC status 16, unauthenticated.
  const stranger = await page.ln.getLightningClient(address, port, certPath);
  await expect(page.ln.getInfo(stranger)).rejects.toMatchObject({ code: 16 });
  const unlocker = await page.ln.getWalletUnlockerClient(address, port, certPath);
  // The unlock service is gone once the wallet is unlocked. Status 12 is the answer that a start
  // accepts as a sign of a daemon that kept running.
  await expect(page.ln.unlockWallet(unlocker, PASSPHRASE, new Uint8Array())).rejects.toMatchObject({ code: 12 });
  const owner = await page.ln.getLightningClient(address, port, certPath, macaroonPath);
  await expect(page.ln.getInfo(owner)).resolves.toMatchObject({ testnet: true });
  // Closes only the clients opened here; the page's own connections are needed by the tests that
  // follow.
  page.ln.closeClients([stranger, unlocker, owner]);
  await expect(page.ln.getInfo(owner)).rejects.toThrow("closed");
});

it("notices that an invoice has expired, also while the computer was asleep", async () => {
  await page.store.dispatch(lightning.addInvoice("late", 1000));
  await eventually(() => expect(ln().invoices).toMatchObject([{ memo: "late", status: "open" }]));
  // Keeps the real function, since calling Date.now inside its own replacement would recurse
  // without end. The shifted clock still ticks, one day ahead.
  const { now } = Date;
  const clock = vi.spyOn(Date, "now").mockImplementation(() => now() + 24 * 3_600_000);
  await eventually(() => expect(ln().invoices).toMatchObject([{ memo: "late", status: "expired" }]));
  clock.mockRestore();
  expect(notices()).toEqual(["ln.ntf.addInvoiceSuccess"]);
});

it("shows whether the autopilot runs, also after a lost answer", async () => {
  // Ends with false, so the autopilot is off again for the remaining tests.
  for (const isEnabled of [true, false]) {
    await home.control.loseNextAnswer({ program: "zerira", call: "ModifyStatus" });
    await page.store.dispatch(lightning.modifyAutopilotStatus(isEnabled));
    expect([notices(), ln().autopilotEnabled]).toEqual([["ln.ntf.autopilotStatusModifySuccess"], isEnabled]);
  }
});

it("moves coins in and out of its account", async () => {
  const { wallet, store } = page;
  const service = store.getState().grpc.walletService!;
  // Ten coins would be enough to send four twice, so a repeated transfer could succeed and would
  // show up as a wrong balance.
  await home.control.pay((await wallet.getNextAddress(service, 0)).address, 10 * COIN);
  await home.control.mine();
  // the coins are sent once, although the answers are lost
  await home.control.loseNextAnswer({ program: "vavidurid", call: "PublishTransaction" });
  await store.dispatch(lightning.fundWallet(4 * COIN, 0, PASSPHRASE));
  await home.control.mine();
  await eventually(() => expect(ln().walletBalances.confirmedBalance).toBe(4 * COIN));
  await home.control.loseNextAnswer({ program: "zerira", call: "SendCoins" });
  // the running node can still sign after a change of the wallet's passphrase
  await wallet.changePassphrase(service, PASSPHRASE, "another", true);
  await store.dispatch(lightning.withdrawWallet(COIN, 0));
  // Changed back because later starts unlock the node with the usual passphrase.
  await wallet.changePassphrase(service, "another", PASSPHRASE, true);
  // Four coins less the one withdrawn leave three, and the transaction fee takes the total just
  // below that.
  await eventually(() => expect(ln().walletBalances.totalBalance).toBeLessThan(3 * COIN));
  expect(notices()).toEqual(["ln.ntf.fundWalletSucces", "ln.ntf.withdrawWalletSuccess"]);
  await expect(store.dispatch(lightning.fundWallet(COIN, 0, "wrong"))).rejects.toBeDefined();
});

it("balances add up to the atom from opening channels until they are closed", async () => {
  await fund(20);
  const before = await page.ln.getWalletBalance(ln().client!);
  const { chain } = home.control.network;
  // Taken after the funding, so that the fees summed up at the end include only transactions made
  // from here on.
  const known = new Set(chain.transactions.keys());

  const channel = await openChannel(alder, 5);
  expect(channel).toMatchObject({ active: true, localBalance: 5 * COIN - channel.commitFee, remoteBalance: 0 });
  await home.control.loseNextAnswer({ program: "zerira", call: "OpenChannel" });
  const fickle = await openChannel(willow, 3);
  const answer = await page.store.dispatch(lightning.sendPayment(home.control.createInvoice(COIN)));
  const { paymentRequest } = await page.store.dispatch(lightning.addInvoice("for bread", COIN / 4));
  await home.control.payInvoice(paymentRequest);
  await eventually(() => expect(ln().invoices[0]).toMatchObject({ memo: "for bread", status: "settled" }));
  await eventually(() => expect(ln().payments).toMatchObject([{ valueAtoms: COIN, status: 2 }]));
  // What the node loses through its channel: with a route fee f, it sends 1 + f coins and receives
  // 0.25, so 0.75 + f moves to the peer's side.
  const paid = answer!.paymentRoute!.totalAmt - COIN / 4;
  await eventually(() =>
    expect(ln().channels[0]).toMatchObject({ localBalance: channel.localBalance - paid, remoteBalance: paid }),
  );
  expect(notices()).toContain("ln.ntf.invoiceSettled");

  await home.control.mine();
  await eventually(() => expect(ln().channels[1]).toMatchObject({ active: false }));
  // The second peer has gone offline and can't agree to a closing, so its channel is closed by
  // force. Each pass waits for a notice of its own, as reading the notices removes them.
  for (const { channelPoint, isForced } of [
    { ...channel, isForced: false },
    { ...fickle, isForced: true },
  ]) {
    await home.control.loseNextAnswer({ program: "zerira", call: "CloseChannel" });
    await page.store.dispatch(lightning.closeChannel(channelPoint, isForced));
    // the closing transaction is published
    await eventually(() => expect(notices()).toContain("ln.ntf.closechannelClosepending"));
  }
  await eventually(() =>
    expect(
      ln()
        .pendingChannels.map(({ pendingStatus }) => pendingStatus)
        .sort(),
    ).toEqual(["close", "waitclose"]),
  );
  await home.control.mine();
  await eventually(() => expect(ln().pendingChannels).toMatchObject([{ pendingStatus: "forceclose" }]));
  // the restarted daemon continues with the state of the killed one
  const { client, wtClient, inClient, apClient } = ln();
  await home.lightning.stop();
  await eventually(() => expect(ln().active).toBe(false));
  for (const call of [
    page.ln.getInfo(client!),
    page.ln.listWatchtowers(wtClient!),
    page.ln.cancelInvoice(inClient!, ""),
    page.ln.getAutopilotStatus(apClient!),
  ]) {
    await expect(call).rejects.toThrow("closed");
  }
  await start();
  await home.control.mine(3);
  // Mines another block on every try, because the forced closing needs more blocks than the agreed
  // one before it is complete.
  await eventually(async () => {
    await home.control.mine();
    expect(ln().closedChannels.map(({ closeType }) => closeType)).toEqual([0, 1]);
  });

  // A transaction's fee is its inputs minus its outputs: spending 5 coins into outputs of 3 and
  // 1.9 adds 0.1. The sum is exact only while this node pays for every regular transaction since
  // the snapshot.
  let fees = 0;
  for (const [hash, { raw, kind }] of chain.transactions) {
    if (known.has(hash) || kind !== "regular") continue;
    const { inputs, outputs } = decodeRawTransaction(raw);
    for (const { valueIn } of inputs!) fees += valueIn!;
    for (const { value } of outputs) fees -= value;
  }
  const after = await page.ln.getWalletBalance(ln().client!);
  expect(after.totalBalance).toBe(before.totalBalance - paid - fees);
});

it("finds its channels when the wallet is reopened, and restores them from a backup when the node's files are lost", async () => {
  await openChannel(alder, 2);
  const backup = `${process.env.HOME}/exported.backup`;
  const foreign = `${page.wallet.getWalletPath(true, "mine")}/config.json`;
  for (const file of [backup, foreign]) await page.fs.confirmPath(file, "read");
  await page.store.dispatch(lightning.exportBackup(backup));
  await page.store.dispatch(lightning.verifyBackup(backup));
  await page.store.dispatch(lightning.verifyBackup(foreign));
  // Opening the channel left notices as well, so only the last three are compared.
  expect(notices().slice(-3)).toEqual([
    "ln.ntf.exportBackupSuccess",
    "ln.ntf.verifyBackupSuccess",
    "ln.ntf.verifyBackupFailed",
  ]);

  // Closing the wallet must clear the Lightning state. Reopening finds the Lightning wallet
  // through the configuration but doesn't start its daemon, which is left to the caller.
  const reopen = async () => {
    await page.store.dispatch(closeWalletRequest());
    expect(ln()).toMatchObject({ active: false, channels: [] });
    page.show();
    await page.choose("mine");
    await page.openWallet();
    await eventually(() => expect(ln().exists).toBe(true));
  };
  await reopen();
  await start();
  await eventually(() => expect(ln().channels).toHaveLength(1));

  await reopen();
  // Only the node's directory is removed. The wallet's configuration still names the account, so
  // the next start needs none.
  home.lightning.answers["ln-remove-dir"]("mine", true);
  await start(undefined, backup);
  // A channel backup can't bring a channel back into use; it only lets the coins be recovered by
  // closing it.
  await eventually(() => expect(ln().pendingChannels).toMatchObject([{ pendingStatus: "waitclose" }]));
  await home.control.mine();
  await eventually(() => expect(ln().closedChannels).toMatchObject([{ closeType: 2 }]));
});

it("refuses invalid requests, and changes nothing", async () => {
  const { dispatch } = page.store;
  const { totalBalance } = await page.ln.getWalletBalance(ln().client!);
  const open = (address: string, coins: number) => dispatch(lightning.openChannel(address, coins * COIN));
  await expect(open(`${yew.key}@${yew.address}`, 1)).rejects.toMatchObject({ code: 2 });
  await expect(open(alder.key, 1000)).rejects.toMatchObject({ code: 3 });
  // Well formed as a key, with 33 bytes in hex, but no reachable node has it; the malformed keys
  // below are refused by their format.
  await expect(open(`02${"00".repeat(32)}`, 1)).rejects.toMatchObject({ code: 14 });
  await expect(open("a@b@c", 1)).rejects.toThrow("remote than one @ in the node address");
  await expect(open(`${alder.key}zz`, 1)).rejects.toThrow("Invalid Node Id");
  notices();
  await dispatch(lightning.addWatchtower(`${alder.key}zz`, "tower.example.org"));
  await dispatch(lightning.listWatchtowers());
  expect([notices(), ln().towersList]).toEqual([["ln.ntf.addWatchtowerFailed"], []]);
  // This error is thrown during the dispatch itself and not through a promise, hence the wrapping
  // function.
  expect(() => dispatch(lightning.closeChannel("abc", false))).toThrow(
    "channelpoint must be in format txid:output_index",
  );
  await expect(dispatch(lightning.decodePayRequest("lnttav1nonsense"))).rejects.toMatchObject({ code: 3 });

  const channel = await openChannel(alder, 1);
  notices();
  // An expiry of zero seconds makes the invoice too old as soon as it exists.
  const expired = requestOf(alder, "testnet", { atoms: 1000, description: "", expiry: 0 });
  await expect(dispatch(lightning.sendPayment(expired))).rejects.toThrow("the invoice has expired");
  await expect(dispatch(lightning.sendPayment(home.control.createInvoice(5 * COIN)))).rejects.toThrow(
    "unable to find a path",
  );
  expect(ln().failedPayments).toMatchObject([
    { decoded: { numAtoms: 1000 } },
    { paymentError: expect.stringContaining("unable"), decoded: { numAtoms: 5 * COIN } },
  ]);
  // Closing returns the coins to the account. The final balance may be lower by up to a thousandth
  // of a coin, which leaves room for the fees.
  await dispatch(lightning.closeChannel(channel.channelPoint, false));
  await eventually(async () => {
    const { totalBalance: now } = await page.ln.getWalletBalance(ln().client!);
    expect(now).toBeGreaterThan(totalBalance - COIN / 1000);
  });
});
