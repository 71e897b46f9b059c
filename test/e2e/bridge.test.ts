/** Uses a wallet from the wallet page, only through the objects that the bridge exposes. */
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import type { SyncNotification } from "#app/constants/records.ts";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import type { WalletBridge } from "#app/wallet/surface.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { type Application, dataDirectoryOf, holds, startApplication } from "#test/harness/application.ts";
import { giveNodeOwnPort } from "#test/harness/ports.ts";

// Functions passed to `evaluate` run in the page, where only these objects exist.
declare const wallet: WalletBridge;

const PASSPHRASE = "hunter2";

/**
 * The four tests in this file begin here. The application has to run first, because both the page
 * and the control of the simulated network depend on it.
 */
const start = async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  // Nothing below may use `wallet` in the page before this expression holds there.
  await holds(page, "globalThis.wallet");
  // Two callbacks that do nothing are enough, because these tests answer the questions through the
  // confirmation's own view and need no reaction of the page.
  await page.evaluate(() =>
    wallet.onConfirmationDialogCallbacks(
      () => {},
      () => {},
    ),
  );
  // The directory lies in the home of this application, so the client controls the network that
  // belongs to this run.
  const control = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  // Registered as soon as the client exists, so that it also leaves when a later step of the test
  // throws.
  onTestFinished(() => control.leave());
  await control.change({ blockSeconds: 0 });
  return { quelmont, page, control };
};

/** Starts the daemon of a wallet, and creates its directory if it is new. */
const startWallet = (page: Frame, name: string) =>
  page.evaluate(async (walletName) => {
    // no question is asked for a wallet that is not selected
    wallet.setSelectedWallet({ label: walletName, network: "testnet", finished: false, value: { wallet: walletName } });
    // The port is known only when this call has returned, and every connection below needs it.
    const { port } = await wallet.startWallet(walletName, true, {}, 20, false, false);
    // One value serves as key and as certificate alike. It is read after the daemon has started,
    // and the `!` asserts that it exists by then.
    const identity = wallet.getVaviduridGrpcKeyCert()!;
    // The same connection in two forms: the services take it as a list of arguments, the loader as
    // an object.
    const connection = [true, walletName, "127.0.0.1", port, identity, identity] as const;
    const params = { isTestNet: true, walletName, address: "127.0.0.1", port, key: identity, cert: identity };
    return {
      loader: await wallet.getLoader(params),
      seeds: await wallet.getSeedService(...connection),
      service: await wallet.getWalletService(...connection),
      decoder: await wallet.getDecodeMessageService(...connection),
    };
  }, name);

/**
 * What `evaluate` returns is serialised, so these are copies of plain values. Later calls hand
 * them back to the page, where the bridge takes them as the first arguments of its functions.
 */
type Keys = Awaited<ReturnType<typeof startWallet>>;

/** Answers the confirmation that `asked` waits for, and returns the content of the view. */
const answer = async (quelmont: Application, button: "Accept" | "Reject", asked: Promise<unknown>) => {
  // `asked` must not be awaited before the answer is given: the call in the page settles only
  // after that, and the test would wait for itself.
  const view = await quelmont.confirmationView();
  const content = view.locator("#content");
  // The view can exist before its text does, so reading it at once could return an empty string.
  await expect.poll(() => content.innerText()).not.toBe("");
  const shown = await content.innerText();
  await quelmont.answerConfirmation(button);
  // A failure is swallowed only here. The caller still holds the same promise and meets the error
  // when it awaits that.
  await asked.catch(() => {});
  return shown;
};

/**
 * Without `seed` the wallet gets a generated one, with `seed` an earlier wallet is restored. Both
 * ways return the seed in hex, which the first test keeps for its second wallet.
 */
const createWallet = async (quelmont: Application, page: Frame, keys: Keys, seed?: string) => {
  const creation = page.evaluate(
    async ([{ loader, seeds }, passphrase, given]) => {
      const seedHex = given ?? (await wallet.generateSeed(seeds)).seedBytes;
      await wallet.createWallet(loader, null, passphrase, seedHex);
      return seedHex;
    },
    [keys, PASSPHRASE, seed] as const,
  );
  // A blank line separates the wallet's name from the seed words, so the split gives the name
  // first and the words second.
  const [name, words] = (await answer(quelmont, "Accept", creation)).trim().split("\n\n");
  expect(name).toContain("Wallet Name: ");
  // Any white space separates the words, so it doesn't matter where the view breaks its lines.
  expect(words.split(/\s+/)).toHaveLength(33);
  return creation;
};

/** Synchronises to the end; returns the types of the notifications. */
const sync = (page: Frame, { loader }: Keys, road: "spv" | "rpc", discovery: string | null = null) =>
  page.evaluate(
    async ([key, isByNode, passphrase]) => {
      // The passphrase doubles as the switch for discovery: a call without the last argument gives
      // null and false, a call with PASSPHRASE gives true.
      const isDiscovering = passphrase !== null;
      const credentials = wallet.getVavaRpcCredentials() as Parameters<WalletBridge["rpcSync"]>[1];
      const stream = isByNode
        ? await wallet.rpcSync(key, credentials, isDiscovering, passphrase)
        : await wallet.spvSync(key, [], isDiscovering, passphrase);
      const seen: number[] = [];
      // The wait ends with the first notification of type 0, or fails with the first error of the
      // stream. The 0 is pushed before the promise resolves, so the returned list contains it.
      await new Promise<void>((resolve, reject) => {
        stream.on("error", (error) => reject(new Error(String(error))));
        stream.on("data", ({ notificationType }: SyncNotification) => {
          seen.push(notificationType);
          if (notificationType === 0) resolve();
        });
      });
      return seen;
    },
    [loader, road === "rpc", discovery] as const,
  );

// One wallet goes through all these steps, and each step needs the state that the one before has
// left. The seed and the balance are kept, because the reopened and the restored wallet must both
// show that same balance.
it("creates, synchronises, funds, spends, closes, opens and restores a wallet", async () => {
  const { quelmont, page, control } = await start();
  await page.evaluate(() => wallet.createNewWallet("first", true));
  const keys = await startWallet(page, "first");
  const seed = await createWallet(quelmont, page, keys);
  expect(await sync(page, keys, "spv")).toContain(9);

  // The listener is attached before the address is known to anybody, so the notification of the
  // payment can't be missed.
  const address = await page.evaluate(async ({ service }) => {
    // A later `evaluate` can't see the local variables of this one, so the list is kept on the
    // page's global object. Object.assign returns that object, which makes `heard` the very array
    // that the waits below look into.
    const heard = Object.assign(globalThis, { heard: [] as unknown[] }).heard;
    const notifications = await wallet.transactionNotifications(service);
    notifications.on("data", ({ unminedTransactions }) => heard.push(...unminedTransactions.map((tx) => tx.txHash)));
    return (await wallet.getNextAddress(service, 0)).address;
  }, keys);
  const paid = await control.pay(address, 5 * UNIT_DIVISOR);
  // The block is mined only after the wallet has reported the payment as unmined. With the block
  // first, the hash might never appear among the unmined transactions.
  await holds(page, (hash) => (globalThis as unknown as { heard: string[] }).heard.includes(hash), paid);
  await control.mine(1);

  const history = await page.evaluate(
    async ([{ service }, hash]) => {
      const { mined } = await wallet.getTransactions(service, 1, 10_000);
      const { spendable } = await wallet.getBalance(service, 0, 1);
      return { record: mined.find(({ txHash }) => txHash === hash), spendable };
    },
    [keys, paid] as const,
  );
  expect(history.record).toMatchObject({ amount: 5 * UNIT_DIVISOR, direction: "received", creditAddresses: [address] });
  expect(history.spendable).toBeGreaterThanOrEqual(5 * UNIT_DIVISOR);

  const foreign = TestNetParams.TreasuryAddress;
  const { unsigned, fee } = await page.evaluate(
    async ([{ service }, destination, amount, passphrase]) => {
      // The account gets its passphrase before it is unlocked, because the next line unlocks it
      // with exactly that one.
      await wallet.setAccountPassphrase(service, 0, null, passphrase, passphrase);
      await wallet.unlockAccount(service, passphrase, 0);
      const made = await wallet.constructTransaction(service, 0, 1, [{ destination, amount }]);
      // The fee is what the inputs hold beyond the outputs: with inputs of 5 TAV and outputs of
      // 4.9999 TAV it would be 0.0001 TAV, counted in the smallest unit.
      return { unsigned: made.unsignedTransaction, fee: made.totalPreviousOutputAmount - made.totalOutputAmount };
    },
    [keys, foreign, UNIT_DIVISOR, PASSPHRASE] as const,
  );
  const signing = page.evaluate(
    async ([{ service, decoder }, transaction]) => wallet.signTransaction(service, decoder, transaction),
    [keys, unsigned] as const,
  );
  const shown = await answer(quelmont, "Accept", signing);
  // The question has to show the amount and the fee together, so for 1 TAV it is slightly more
  // than 1. Change that returns to the wallet isn't part of it.
  expect(shown).toContain(`${(UNIT_DIVISOR + fee) / UNIT_DIVISOR} TAV`);
  expect(shown).toMatch(new RegExp(`${foreign}:\\s+1\\.00000 TAV`));
  // `answer` has swallowed any failure, so a signature that went wrong surfaces at this line.
  const { transaction } = await signing;
  const published = await page.evaluate(
    async ([{ service }, signed]) => (await wallet.publishTransaction(service, signed)).transactionHash,
    [keys, transaction] as const,
  );
  await holds(page, (hash) => (globalThis as unknown as { heard: string[] }).heard.includes(hash), published);
  await control.mine(1);

  // The balance is read after the last block and before the wallet closes, since it is the
  // reference for both comparisons further down. The loader closes the wallet while the daemon
  // still runs to obey it.
  const balance = await page.evaluate(
    async ([{ service, loader }, passphrase]) => {
      await wallet.changePassphrase(service, passphrase, "another", true);
      const found = await wallet.getBalance(service, 0, 1);
      await wallet.closeWallet(loader);
      await wallet.stopWallet();
      return found;
    },
    [keys, PASSPHRASE] as const,
  );

  // synchronises through a full node instead of SPV mode
  await giveNodeOwnPort(dataDirectoryOf(quelmont.home));
  // The node must run and be connected before the wallet synchronises through it with `rpcSync`.
  await page.evaluate(async () => {
    await wallet.startDaemon({ appdata: "" }, true);
    await wallet.connectDaemon({ testnet: true });
  });
  // Stopping the wallet has ended its connections, so the earlier keys are of no more use and the
  // same wallet needs new ones.
  const again = await startWallet(page, "first");
  await page.evaluate(({ loader }) => wallet.openWallet(loader, ""), again);
  await sync(page, again, "rpc");
  const readBalance = ({ service }: Keys) => page.evaluate((key) => wallet.getBalance(key, 0, 1), service);
  expect(await readBalance(again)).toEqual(balance);

  await page.evaluate(async () => {
    await wallet.stopWallet();
    await wallet.createNewWallet("second", true);
  });
  const second = await startWallet(page, "second");
  await createWallet(quelmont, page, second, seed);
  // A wallet made from a seed doesn't know yet which of its addresses were used, so this run
  // discovers them. PASSPHRASE is right here, because the change to "another" concerned only the
  // first wallet.
  await sync(page, second, "spv", PASSPHRASE);
  expect(await readBalance(second)).toEqual(balance);
  await quelmont.stop();
});

it("signs nothing that the user refused, and rejects every call when the daemon exits", async () => {
  const { quelmont, page, control } = await start();
  await page.evaluate(() => wallet.createNewWallet("first", true));
  const keys = await startWallet(page, "first");
  await createWallet(quelmont, page, keys);
  await sync(page, keys, "spv");
  const { address } = await page.evaluate(({ service }) => wallet.getNextAddress(service, 0), keys);
  await control.pay(address, 5 * UNIT_DIVISOR);
  await control.mine(1);

  // Recording is turned on after the preparations, since only the calls around the refused
  // signature matter.
  await control.change({ recording: true });
  const signing = page.evaluate(
    async ([{ service, decoder }, destination]) => {
      const made = await wallet.constructTransaction(service, 0, 1, [{ destination, amount: 1000 }]);
      // Both outcomes become text, so a refusal arrives as a value that can be compared, and a
      // signature would fail that comparison.
      return wallet.signTransaction(service, decoder, made.unsignedTransaction).then(String, String);
    },
    [keys, TestNetParams.TreasuryAddress] as const,
  );
  await answer(quelmont, "Reject", signing);
  expect(await signing).toBe("Error: User rejected confirmation");
  const calls = control.calls().map(({ call }) => call);
  // The decoding must be in the list, which shows that calls were recorded at all. Without it, the
  // absence of SignTransaction would prove nothing.
  expect(calls).toContain("DecodeRawTransaction");
  expect(calls).not.toContain("SignTransaction");
  const { accountsList } = await page.evaluate(({ service }) => wallet.getAccounts(service), keys);
  expect(accountsList[0].accountUnlocked).toBe(false);

  // The answer is held back for 60 seconds while the page stops the wallet after 300 ms, so the
  // call is still open when the daemon exits.
  await control.delayNext({ program: "vavidurid", call: "TicketPrice" }, 60_000);
  const unanswered = page.evaluate(async ({ service }) => {
    // The error is caught where the call begins, so that it isn't unhandled while the wallet
    // stops. Its code is copied out, because an error that crosses to the test would lose that
    // property.
    const call = wallet.getTicketPrice(service).catch((error) => ({ code: error.code, text: String(error) }));
    await new Promise((resolve) => setTimeout(resolve, 300));
    await wallet.stopWallet();
    const after = await wallet.getTicketPrice(service).catch(String);
    return [await call, after];
  }, keys);
  // The open call fails with a status of gRPC, in the form `14 UNAVAILABLE: ` and a text, whereas
  // the later call gets the bridge's own message.
  expect(await unanswered).toEqual([
    { code: expect.any(Number), text: expect.stringMatching(/^\d+ [A-Z_]+: /) },
    "Error: This daemon connection was closed with its wallet",
  ]);
  await quelmont.stop();
});

it("reaches an external service only once its kind is allowed", async () => {
  const { quelmont, page } = await start();
  // Returns the hosts as a list if the request succeeds, and the text of the error if not.
  const list = () => page.evaluate(() => wallet.getAllVSPs().then((listed) => listed.map(({ host }) => host), String));
  expect(await list()).toMatch(/^Error: /);
  await page.evaluate(() => wallet.allowExternalRequest("EXTERNALREQUEST_STAKEPOOL_LISTING"));
  const hosts = await list();
  // An empty list fails here, so `hosts[0]` exists further down.
  expect(hosts).toContainEqual(expect.any(String));
  expect(await page.evaluate(() => wallet.getGlobalCfg().get("allowed_vsp_hosts"))).toEqual(
    [hosts].flat().map((host) => `https://${host}`),
  );
  const info = await page.evaluate((host) => wallet.getVSPInfo(`https://${host}`), hosts[0]);
  expect(info).toMatchObject({ status: 200, data: { feepercentage: expect.any(Number) } });
  await quelmont.stop();
});

it("copies a text to the system's clipboard and reads it from there", async () => {
  const { quelmont, page } = await start();
  // Playwright's scripts count as a click each
  const copyAndRead = async () => {
    // Copying and reading are a script each, so that each of them has a click of its own.
    await page.evaluate(() => wallet.copyToClipboard("Tsbg8igLhyRRL98bgqM2XzZzzLjaKBhZMQA"));
    return page.evaluate(() => wallet.readFromClipboard());
  };
  // other applications share the clipboard
  await expect.poll(copyAndRead).toBe("Tsbg8igLhyRRL98bgqM2XzZzzLjaKBhZMQA");
  // A script that Electron runs without its argument for a user gesture doesn't count as a click.
  // It catches the error itself and returns the text.
  const readUnasked = quelmont.desktop.evaluate(({ BrowserWindow }) =>
    BrowserWindow.getAllWindows()[0].webContents.executeJavaScript(
      "try { wallet.readFromClipboard() } catch (e) { String(e) }",
    ),
  );
  expect(await readUnasked).toContain("The clipboard is used only when the user clicks");

  // while the user works with another program, the page could exchange an address that is copied there
  await quelmont.desktop.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0].blur());
  // The window may lose the focus a little later. Until then the copy succeeds and returns the
  // address, which doesn't match, so the poll tries again.
  await expect.poll(() => copyAndRead().catch(String)).toContain("The clipboard belongs to the program");
  await quelmont.stop();
});
