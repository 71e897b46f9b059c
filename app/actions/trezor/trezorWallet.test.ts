/** Uses a wallet whose keys are on the simulated Trezor, from its creation to signed transactions and messages. */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { ConstructionResult } from "#app/reducers/control.ts";
import { signedTransaction } from "#app/selectors/index.ts";
import { messageSigner } from "#simnet/chain/keys.ts";
import { eventually } from "#test/eventually.ts";
import { runTrezorBridge } from "#test/harness/trezorBridge.ts";
import { createHome, type Home, type Launched, launch } from "#test/page/launch.ts";
import { getNextAddressAttempt } from "../accounts/addresses.ts";
import { constructTransactionAttempt, publishTransactionAttempt } from "../transactions/sending.ts";
import { finalCloseWallet } from "../wallet/walletClosing.ts";
import { createWatchOnlyWalletRequest } from "../wallet/walletCreation.ts";
import { createWallet } from "../wallet/walletStart.ts";
import { enableTrezor } from "./connection.ts";
import { getWalletCreationMasterPubKey, signMessageAttemptTrezor, signTransactionAttemptTrezor } from "./walletKeys.ts";

// The launched page and the actions imported above thus share the test's bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let home: Home;
let bridge: Awaited<ReturnType<typeof runTrezorBridge>>;
beforeEach(async () => {
  home = await createHome();
  bridge = await runTrezorBridge();
});
afterEach(async () => {
  await home.remove();
  bridge.remove();
});

/**
 * Takes the page from the choice of a wallet to an open one. The device gives its master public
 * key, and a watch-only wallet is created from it, so each signature must come from the device.
 */
const openTrezorWallet = async (): Promise<Launched> => {
  const page = launch(home, { answers: bridge.answers });
  const { dispatch, getState } = page.store;
  await page.reaches("choosingWallet");
  page.send({ type: "CREATE_WALLET", isNew: false, isTrezor: true });
  await dispatch(enableTrezor());
  // The key can only be asked from a selected device, and enabling the support may be done before
  // there is one.
  await eventually(() => expect(getState().trezor.device).toBeTruthy());
  const walletMasterPubKey = await dispatch(getWalletCreationMasterPubKey());
  const value = { wallet: "cold", isWatchingOnly: true, isTrezor: true, isNew: false };
  await dispatch(createWallet({ label: "cold", network: "testnet", finished: false, value }));
  page.send({ type: "SHOW_CREATE_WALLET", isNew: false, walletMasterPubKey, isTrezor: true });
  await dispatch(createWatchOnlyWalletRequest(walletMasterPubKey!, false, true));
  page.send({ type: "WALLET_CREATED" });
  await page.openWallet();
  return page;
};

/**
 * The total of the first account in whole coins, or 0 as long as no balance is known, so that it
 * can be polled from the start.
 */
const balance = ({ store }: Launched): number => (store.getState().grpc.balances?.[0]?.total ?? 0) / UNIT_DIVISOR;

/**
 * An address outside the wallet: it receives the payments, and the device's wallet has no key to
 * sign a message for it.
 */
const STRANGER = "TsR28UZRprhgQQhzWns2M6cAwchrNVvbYq2";

const build = async ({ store }: Launched, coins: number): Promise<ConstructionResult> => {
  const outputs = [{ destination: STRANGER, amount: coins * UNIT_DIVISOR }];
  await store.dispatch(constructTransactionAttempt(0, 0, outputs));
  // The action leaves its result in the store, so it's picked up there once the action is done.
  return store.getState().control.constructTxResponse!;
};

const sign = ({ store }: Launched, constructed: ConstructionResult) =>
  store.dispatch(signTransactionAttemptTrezor(constructed.unsignedTransaction, constructed));

/**
 * The whole notice as text, so a test needn't know where in it a message stands. Expected texts
 * that include the quotes match a complete string value, not a part of one.
 */
const lastNotice = ({ store }: Launched): string => JSON.stringify(store.getState().snackbar.messages.at(-1));

/**
 * What has reached the simulated network and isn't mined yet. This shows whether something was
 * really published, whatever the page says.
 */
const sent = () => [...home.control.network.chain.unmined.values()].map(({ raw }) => decodeRawTransaction(raw));

it("creates a wallet, receives, and sends a transaction with change that its user confirms on the device", async () => {
  const page = await openTrezorWallet();
  const { dispatch } = page.store;
  const { address } = await dispatch(getNextAddressAttempt(0));
  await home.control.pay(address, 100 * UNIT_DIVISOR);
  await home.control.mine();
  await eventually(() => expect(balance(page)).toBe(600));

  // Refuses one publication, so the signing succeeds and just the sending fails.
  await home.control.refuseNext({ program: "vavidurid", call: "PublishTransaction" }, "no peers");
  await sign(page, await build(page, 350));
  await eventually(() => expect(lastNotice(page)).toContain("no peers"));
  // the same transaction is sent, without another confirmation on the device
  await dispatch(publishTransactionAttempt(signedTransaction(page.store.getState())!));
  await eventually(() => expect(sent()).toMatchObject([{ numInputs: 2, numOutputs: 2 }]));
  const { confirmed } = await bridge.device.look();
  // Exactly two confirmations, although publishing was tried twice, and none about the change. The
  // pattern leaves the last digits of the total open, as the fee is part of it.
  expect(confirmed).toEqual([
    `Confirm sending\n350 TAV\nto\n${STRANGER}`,
    expect.stringMatching(/^Really send\n350\.0/),
  ]);
  await home.control.mine();
  // 600 less the 350 sent leaves 250, and the fee takes a little more. Three digits allow a
  // difference of less than 0.0005.
  await eventually(() => expect(balance(page)).toBeCloseTo(250, 3));
});

it("publishes nothing that was refused or interrupted, and then works again", async () => {
  const page = await openTrezorWallet();
  await home.control.mine();
  // Built once and signed in each attempt below. That works because none of the failed attempts
  // publishes it, so its coins stay unspent.
  const constructed = await build(page, 1);

  await bridge.device.change({ buttons: "refuse" });
  await sign(page, constructed);
  expect(lastNotice(page)).toContain('"The Trezor says: Action cancelled by user"');

  await bridge.device.change({ buttons: "wait" });
  // Not awaited, since the device waits at its question until it's unplugged two lines further on.
  const signing = sign(page, constructed);
  await eventually(async () => expect((await bridge.device.look()).display.isAsking).toBe(true));
  await bridge.device.change({ isPluggedIn: false });
  await signing;
  // Looks through all notices, as the disconnection may not be the last thing reported.
  expect(JSON.stringify(page.store.getState().snackbar.messages)).toContain('"The device was disconnected"');
  await sign(page, constructed);
  expect(lastNotice(page)).toContain('"no trezor device"');
  expect(sent()).toEqual([]);

  await bridge.device.change({ isPluggedIn: true, buttons: "confirm" });
  // A device that was plugged in again must be selected again before it can sign.
  await eventually(() => expect(page.store.getState().trezor.device).toBeTruthy());
  await sign(page, constructed);
  await eventually(() => expect(sent()).toHaveLength(1));
});

it("publishes only the transaction that the device was asked to sign", async () => {
  const page = await openTrezorWallet();
  await home.control.mine();
  const constructed = await build(page, 1);
  // Makes the answer differ from the request, so the page has to compare the two before it
  // publishes.
  bridge.signWrongly(page);
  await sign(page, constructed);
  expect(lastNotice(page)).toContain('"The Trezor signed another transaction than it was asked to"');
  expect(sent()).toEqual([]);
});

it("signs a message that verifies, with the address's own key", async () => {
  const page = await openTrezorWallet();
  const { dispatch, getState } = page.store;
  const { address } = await dispatch(getNextAddressAttempt(0));
  // The text has a letter outside ASCII, so the signature verifies only if both sides turn it into
  // the same bytes.
  await dispatch(signMessageAttemptTrezor(address, "né en 1999"));
  const signature = Buffer.from(getState().grpc.getSignMessageSignature!, "base64");
  const signer = messageSigner("né en 1999", signature)!;
  // The signer found from the signature, encoded as an address, must be the address that was asked
  // to sign.
  expect(checkEncode(signer, TestNetParams.PubKeyHashAddrID)).toBe(address);
  await dispatch(signMessageAttemptTrezor(STRANGER, "mine"));
  expect(lastNotice(page)).toContain('"Trezor only supports signing with wallet addresses"');
});

it("signs nothing when the device has another seed", async () => {
  const page = await openTrezorWallet();
  await home.control.mine();
  const constructed = await build(page, 1);
  // Another passphrase leads to other keys, so the device no longer matches the master public key
  // that the wallet was created from.
  await bridge.device.change({ usesPassphrase: true, passphraseOnDevice: true, typedPassphrase: "other" });
  await sign(page, constructed);
  expect(lastNotice(page)).toContain("Trezor and tavwallet not running from the same extended public key");
  expect(sent()).toEqual([]);
});

it("cancels the device's question when its wallet closes, and signs again after the wallet is reopened", async () => {
  const page = await openTrezorWallet();
  const { dispatch, getState } = page.store;
  await home.control.mine();
  const constructed = await build(page, 1);
  await bridge.device.change({ buttons: "wait" });
  // Not awaited: nobody answers the question, so the call ends only when the closing wallet
  // cancels it.
  void sign(page, constructed);
  await eventually(async () => expect((await bridge.device.look()).display.isAsking).toBe(true));
  await dispatch(finalCloseWallet());
  await eventually(async () => expect((await bridge.device.look()).display.isAsking).toBeUndefined());
  // The cancelled call must be counted as finished, or the page would go on believing that the
  // device is busy.
  await eventually(() => expect(getState().trezor.openCalls).toBe(0));
  expect(sent()).toEqual([]);

  await bridge.device.change({ buttons: "confirm" });
  page.show();
  await page.choose("cold");
  await page.openWallet();
  // The reopened wallet has to find the device again. Signing before the attempt is over would
  // fail for want of a device.
  await eventually(() =>
    expect(getState().trezor).toMatchObject({ connectAttempt: false, device: expect.any(String) }),
  );
  // A new transaction is built by the reopened wallet, and the single one on the network shows
  // that the cancelled one wasn't sent late.
  await sign(page, await build(page, 1));
  await eventually(() => expect(sent()).toHaveLength(1));
});
