/** Uses a wallet whose keys are on the simulated Ledger, from its creation to signed payments. */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { hexToBytes, reverseHash } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { createTransaction } from "#app/middleware/ledger/coinClient.ts";
import { signedTransaction, unsignedTransaction } from "#app/selectors/index.ts";
import type { LedgerOwner } from "#simnet/ledger/owner.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch } from "#test/page/launch.ts";
import { plugInLedger } from "#test/simnet/ledger.ts";
import { getNextAddressAttempt } from "../accounts/addresses.ts";
import { constructTransactionAttempt, publishTransactionAttempt } from "../transactions/sending.ts";
import { closeWalletRequest } from "../wallet/walletClosing.ts";
import { createWatchOnlyWalletRequest } from "../wallet/walletCreation.ts";
import { createWallet } from "../wallet/walletStart.ts";
import { enableLedger, getWalletCreationMasterPubKey } from "./ledgerDevice.ts";
import { signTransactionAttemptLedger } from "./ledgerSigning.ts";

// Vitest hoists both mocks above the imports, so the actions load the test bridge and the spied
// client.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// With spy, the module keeps its real behaviour, and a single test can replace one answer of
// createTransaction.
vi.mock("#app/middleware/ledger/coinClient.ts", { spy: true });

let home: Home;
let ledger: LedgerOwner;
// Each test gets its own home and a Ledger plugged into it, so no chain, wallet or device state
// carries over.
beforeEach(async () => {
  home = await createHome();
  ledger = plugInLedger(home.directory);
});
afterEach(() => home.remove());

/** Creates and opens a wallet from the device, in the same steps as the screens. */
const openLedgerWallet = async (): Promise<Launched> => {
  const page = launch(home);
  const { dispatch } = page.store;
  await page.reaches("choosingWallet");
  page.send({ type: "CREATE_WALLET", isNew: false, isLedger: true });
  dispatch(enableLedger());
  // The public key has to be read from the device first, since the wallet is created from it
  // alone. It only watches, so each payment needs the device to sign.
  const walletMasterPubKey = await dispatch(getWalletCreationMasterPubKey());
  const value = { wallet: "cold", isWatchingOnly: true, isLedger: true, isNew: false };
  await dispatch(createWallet({ label: "cold", network: "testnet", finished: false, value }));
  page.send({ type: "SHOW_CREATE_WALLET", isNew: false, walletMasterPubKey, isLedger: true });
  await dispatch(createWatchOnlyWalletRequest(walletMasterPubKey, true));
  page.send({ type: "WALLET_CREATED" });
  await page.openWallet();
  return page;
};

/**
 * The first account's total in coins. It is 0 while no balances are loaded, so it can be polled
 * early.
 */
const balance = ({ store }: Launched): number => (store.getState().grpc.balances?.[0]?.total ?? 0) / UNIT_DIVISOR;

/**
 * An address outside the wallet, which receives the payments and is what the device displays.
 */
const STRANGER = "TsR28UZRprhgQQhzWns2M6cAwchrNVvbYq2";

/**
 * Returns the transaction that the store holds after construction. Nothing is signed or sent yet,
 * so several can be built in a row.
 */
const build = async ({ store }: Launched, coins: number): Promise<string> => {
  const outputs = [{ destination: STRANGER, amount: coins * UNIT_DIVISOR }];
  await store.dispatch(constructTransactionAttempt(0, 0, outputs));
  return unsignedTransaction(store.getState())!;
};

/**
 * The whole notice as text, so that a message is found in whichever field it stands.
 */
const lastNotice = ({ store }: Launched): string => JSON.stringify(store.getState().snackbar.messages.at(-1));

/**
 * The transactions that have reached the network and wait for a block; mining empties this list.
 */
const sent = () => [...home.control.network.chain.unmined.values()].map(({ raw }) => decodeRawTransaction(raw));

it("creates a wallet, receives, and sends a transaction with change that its user confirms on the device", async () => {
  const page = await openLedgerWallet();
  const { dispatch, getState } = page.store;
  expect(getState().ledger).toMatchObject({ enabled: true, device: true });
  const { address } = await dispatch(getNextAddressAttempt(0));
  await home.control.pay(address, 100 * UNIT_DIVISOR);
  await home.control.mine();
  // Of these, 100 were paid above; the other 500 arrive with the first mined block, and the tests
  // below spend from them.
  await eventually(() => expect(balance(page)).toBe(600));

  // Signing also publishes. This refusal comes after the device has confirmed, so a signed but
  // unsent transaction is left in the store.
  await home.control.refuseNext({ program: "vavidurid", call: "PublishTransaction" }, "no peers");
  await dispatch(signTransactionAttemptLedger(await build(page, 350)));
  await eventually(() => expect(lastNotice(page)).toContain("no peers"));
  // the same transaction is sent, without another confirmation on the device
  await dispatch(publishTransactionAttempt(signedTransaction(page.store.getState())!));
  // Two outputs: the payment and the change.
  await eventually(() => expect(sent()).toMatchObject([{ numInputs: 2, numOutputs: 2 }]));
  // One payment and one fee are listed although publishing was tried twice, so the device was
  // asked only once. The change isn't shown to the user.
  expect(ledger.display().confirmed).toEqual([`350 TAV to ${STRANGER}`, expect.stringMatching(/^Fee 0\.0000\d+ TAV$/)]);
  await home.control.mine();
  // 600 less 350 leaves 250, less a fee under 0.0001, which the three decimals tolerate.
  await eventually(() => expect(balance(page)).toBeCloseTo(250, 3));
});

it("publishes nothing after a refused, interrupted or wrong-device signature, and then works again", async () => {
  const page = await openLedgerWallet();
  const { dispatch } = page.store;
  await home.control.mine();
  // The same transaction serves all cases: as long as none is published, its inputs stay unspent.
  const unsigned = await build(page, 1);
  // Kept to turn the device back into the wallet's own after the case with another seed.
  const { seed } = ledger.look();
  const cases = [
    { change: { buttons: "refuse" }, notice: "denied by the user" },
    { change: { application: "none" }, notice: "the tavrel ledger app is not open on the device" },
    { change: { application: "another" }, notice: "the tavrel ledger app is not open on the device" },
    { change: { isPluggedIn: false }, notice: "No device selected." },
    { change: { seed: "01".repeat(32) }, notice: "Ledger and tavwallet not running from the same extended public key" },
  ] as const;
  for (const { change, notice } of cases) {
    ledger.change(change);
    await dispatch(signTransactionAttemptLedger(unsigned));
    expect(lastNotice(page)).toContain(notice);
    // Undoes any of the changes, so that each case fails for its own reason only.
    ledger.change({ seed, isPluggedIn: true, application: "tavrel", buttons: "confirm" });
  }

  ledger.change({ buttons: "wait" });
  const signing = dispatch(signTransactionAttemptLedger(unsigned));
  // Unplugging must wait until the question is on the display; earlier, it would test a missing
  // device instead of an interrupted confirmation.
  await eventually(() => expect(ledger.display().isAsking).toBe(true));
  ledger.change({ isPluggedIn: false });
  // The action resolves even so; the failure is told only in a notice.
  await signing;
  expect(lastNotice(page)).toContain("The device was disconnected.");

  expect(sent()).toEqual([]);
  ledger.change({ isPluggedIn: true, buttons: "confirm" });
  await dispatch(signTransactionAttemptLedger(unsigned));
  await eventually(() => expect(sent()).toHaveLength(1));
});

it("publishes only the transaction that the device was asked to sign, with only the wallet's own inputs", async () => {
  const page = await openLedgerWallet();
  await home.control.mine();
  const [asked, other] = [await build(page, 1), await build(page, 2)];
  // For one call, the client returns the payment of 2 TAV although it was asked for the one of 1
  // TAV.
  vi.mocked(createTransaction).mockResolvedValueOnce(other);
  await page.store.dispatch(signTransactionAttemptLedger(asked));
  expect(lastNotice(page)).toContain("the Ledger signed another transaction than it was asked to");

  // the sender's change output in the transaction that paid the wallet
  const received = reverseHash(decodeRawTransaction(hexToBytes(asked)).inputs[0]!.prevTxId);
  // The eight hex digits after the hash are the output's index, lowest byte first: 04000000 is
  // output 4. Only the first match is replaced.
  const foreign = asked.replace(new RegExp(`${received}.{8}`), `${received}04000000`);
  await page.store.dispatch(signTransactionAttemptLedger(foreign));
  expect(lastNotice(page)).toContain("the wallet doesn't own the input");
  expect(sent()).toEqual([]);
});

it("publishes nothing when the wallet was closed during the confirmation on the device", async () => {
  const page = await openLedgerWallet();
  await home.control.mine();
  const { dispatch } = page.store;
  const unsigned = await build(page, 1);
  ledger.change({ buttons: "wait" });
  const signing = dispatch(signTransactionAttemptLedger(unsigned));
  await eventually(() => expect(ledger.display().isAsking).toBe(true));
  await dispatch(closeWalletRequest());
  // Unlike a failure on the device, closing the wallet rejects the action.
  await expect(signing).rejects.toThrow("the wallet was closed");
  page.show();
  await page.choose("cold");
  // The device would now confirm at once, so a request left over from the closed wallet would show
  // up as a sent transaction.
  ledger.change({ buttons: "confirm" });
  await page.openWallet();
  // Waits until the reopened wallet has found the device again; only then does the empty list
  // below mean something.
  await eventually(() => expect(page.store.getState().ledger.device).toBe(true));
  expect(sent()).toEqual([]);
  await dispatch(signTransactionAttemptLedger(await build(page, 1)));
  await eventually(() => expect(sent()).toHaveLength(1));
});
