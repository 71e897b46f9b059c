/*
 * Drives the construction queue, signing and publishing against a fake wallet whose
 * `constructTransaction` calls stay open until the test answers or refuses them. This lets a test
 * place other requests, a clearing or a failure at an exact moment of a construction. Transactions
 * are real encodings with scripts of one byte, so that the code under test can decode and hash
 * them, and a test can tell change outputs apart. Results are read from the store's `control`
 * state, where each step leaves them.
 */
import { expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import type { ConstructedTransaction } from "#app/constants/records.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { ERR_INVALID_ADDR_EMPTY } from "#app/helpers/addresses.ts";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction, selializeNoWitnessEncode, transactionHash } from "#app/helpers/msgTx.ts";
import { eventually } from "#test/eventually.ts";
import { heldCalls, openFakeWallet } from "#test/page/fakeWallet.ts";
import {
  clearTransaction,
  constructTransactionAttempt,
  isConstructedFrom,
  publishTransactionAttempt,
  recognizeSent,
  sendSigned,
  signTransactionAttempt,
  validateAddress,
} from "./sending.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/** A transaction that pays 1 atom to each of these scripts of one byte. */
const paying = (...scripts: number[]): string => {
  const outputs = scripts.map((byte) => ({ value: 1, version: 0, script: Uint8Array.of(byte) }));
  return rawToHex(selializeNoWitnessEncode({ version: 1, inputs: [], outputs, lockTime: 0, expiry: 0 }));
};

/**
 * With the default index of -1 no output is the change, so building such a transaction leaves
 * `changeScriptByAccount` as it was.
 */
const constructed = (unsignedTransaction: string, changeIndex = -1): ConstructedTransaction => ({
  unsignedTransaction,
  changeIndex,
  totalAmount: 1,
  totalOutputAmount: 1,
  totalPreviousOutputAmount: 2,
  estimatedSignedSize: 100,
});

const to = (destination: string, amount = 1) => [{ destination, amount }];

type Construct = WalletBridge["constructTransaction"];

const openWallet = (state: Parameters<typeof openFakeWallet>[1] = {}) => {
  const { call, asked } = heldCalls<Parameters<Construct>, ConstructedTransaction>();
  // A construction first awaits the destination of its change, so the wallet is not asked at once.
  // Tests have to wait for the call before they answer it.
  const questions = (count: number) => eventually(() => expect(asked).toHaveLength(count), 1);
  const opened = openFakeWallet({ constructTransaction: call }, state);
  return { ...opened, asked, questions, control: () => opened.store.getState().control };
};

it("builds the most recently requested transaction, and stores what each was built from", async () => {
  const { store, asked, questions, control } = openWallet();
  // The first request starts right away; the second waits and is replaced by the third before the
  // first is answered. The wallet is therefore asked twice, and all three dispatches return the
  // promise of the same run.
  const all = ["first", "second", "third"].map((name) =>
    store.dispatch(constructTransactionAttempt(0, 0, to(name), false)),
  );
  await questions(1);
  asked[0]!.answer(constructed(paying(1)));
  await questions(2);
  expect(asked[1]!.args[3]).toEqual(to("third"));
  const form = { account: 0, outputs: to("third"), sendAll: false };
  // The first transaction is stored by now, because the next construction starts only after it.
  // Its origin still names "first", so it must not pass for what the form shows.
  expect(isConstructedFrom(control().constructTxResponse!, form)).toBe(false);
  asked[1]!.answer(constructed(paying(3)));
  await Promise.all(all);
  expect(isConstructedFrom(control().constructTxResponse!, form)).toBe(true);
  expect(control()).toMatchObject({ constructTxRequestAttempt: false, constructTxResponse: { rawTx: paying(3) } });
});

// Each form differs from the origin in one respect only, so no other difference can hide a
// comparison that is missing.
it.each([
  { what: "another account", form: { account: 1, outputs: to("a"), sendAll: false } },
  { what: "another address", form: { account: 0, outputs: to("b"), sendAll: false } },
  { what: "another amount", form: { account: 0, outputs: to("a", 2), sendAll: false } },
  { what: "one output more", form: { account: 0, outputs: [...to("a"), ...to("b")], sendAll: false } },
  { what: "all that there is", form: { account: 0, outputs: to("a"), sendAll: true } },
])("does not accept a transaction as one that sends $what", ({ form }) => {
  const origin = { account: 0, outputs: to("a"), sendAll: false };
  expect(isConstructedFrom({ origin }, form)).toBe(false);
});

it("discards a transaction that was being built when the form was cleared", async () => {
  const { store, asked, questions, control } = openWallet();
  const first = store.dispatch(constructTransactionAttempt(0, 0, to("a"), false));
  await questions(1);
  store.dispatch(clearTransaction());
  // Clearing doesn't interrupt the wallet call. Its result is stored first, which records the
  // change script, and is then cleared. The change is output 1 of `paying(1, 2)`, the script with
  // byte 2.
  asked[0]!.answer(constructed(paying(1, 2), 1));
  await first;
  expect(control()).toMatchObject({ constructTxRequestAttempt: false, constructTxResponse: undefined });
  // its change address is still the next one to use
  expect(control().changeScriptByAccount).toEqual({ 0: Uint8Array.of(2) });
});

it("sends the change of mixed coins to the unmixed account, and reuses the change address until it is paid", async () => {
  const { store, answers, asked, questions, control } = openWallet({
    walletLoader: { mixedAccount: 1, changeAccount: 2 },
  });
  answers.getNextAddress = async (_service, account, kind) => ({ address: `${account} ${kind}`, publicKey: "" });
  answers.publishTransaction = async () => ({ transactionHash: "hash" });
  const construct = async (account: number, change: number) => {
    // Counted before the dispatch, since the request that follows adds the next question.
    const count = asked.length + 1;
    const building = store.dispatch(constructTransactionAttempt(account, 0, to("a"), false));
    await questions(count);
    asked.at(-1)!.answer(constructed(paying(9, change), 1));
    await building;
    return asked.at(-1)!.args[4];
  };
  // Account 1 is the mixed one and has no stored script yet, so an address of account 2 is
  // requested, with kind 0. The second construction reuses script 5 from the first. Account 0 is
  // not mixed and gets no destination, which leaves the choice to the wallet.
  expect(await construct(1, 5)).toEqual({ address: "2 0" });
  expect(await construct(1, 5)).toEqual({ script: Uint8Array.of(5) });
  expect(await construct(0, 6)).toBeUndefined();

  await store.dispatch(publishTransactionAttempt(paying(9, 5)));
  expect(control()).toMatchObject({ publishTransactionResponse: "hash", constructTxResponse: undefined });
  // The published outputs are 9 and 5. Script 5 belonged to account 1, whose entry is dropped;
  // script 6 of account 0 was not paid and stays reusable.
  expect(control().changeScriptByAccount).toEqual({ 0: Uint8Array.of(6) });
});

// The same words count as a low balance only with the status code in front; without it they are an
// ordinary failure with a notice. A low balance gives no notice, only the flag.
it.each([
  { error: "9 FAILED_PRECONDITION: insufficient balance", isLow: true, notices: 0, newAddresses: 0 },
  { error: "insufficient balance", isLow: false, notices: 1, newAddresses: 0 },
  {
    error: "2 UNKNOWN: policy violation: generating next address violates the unused address gap limit policy",
    isLow: false,
    notices: 1,
    newAddresses: 1,
  },
])("after $error", async ({ error, isLow, notices, newAddresses }) => {
  const { store, answers, asked, questions, control } = openWallet();
  const getNextAddress = vi.fn(async () => ({ address: "", publicKey: "" }));
  answers.getNextAddress = getNextAddress;
  const building = store.dispatch(constructTransactionAttempt(3, 0, to("a"), false));
  await questions(1);
  asked[0]!.refuse({ toString: () => error });
  await building;
  expect(control()).toMatchObject({ constructTxRequestAttempt: false, constructTxLowBalance: isLow });
  expect(store.getState().snackbar.messages).toHaveLength(notices);
  // The address is requested for the account that pays, here 3, and with kind 1. Nothing else asks
  // for one here, as no mixed account is set.
  expect(getNextAddress.mock.calls).toEqual(Array(newAddresses).fill(["wallet", 3, 1]));
});

/**
 * Such an error leaves open whether the daemon received the transaction, so the wallet has to be
 * asked for it.
 */
const DROPPED = "14 UNAVAILABLE: Connection dropped";

const build = async ({ store, asked, questions }: ReturnType<typeof openWallet>, transaction: string) => {
  const count = asked.length + 1;
  const building = store.dispatch(constructTransactionAttempt(0, 0, to("a"), false));
  await questions(count);
  asked.at(-1)!.answer(constructed(transaction));
  await building;
};

/** Has a transaction built, which may be signed on another machine, and another one after the balance has changed. */
const buildTwice = async () => {
  const wallet = openWallet();
  await build(wallet, paying(1));
  await build(wallet, paying(2));
  return wallet;
};

/** Has a transaction built, and its signing fail, after which the form has another one built. */
const failToSign = async () => {
  const wallet = openWallet();
  await build(wallet, paying(1));
  // Signing reports its failure through the store and doesn't throw, so the next construction can
  // follow directly.
  await wallet.store.dispatch(signTransactionAttempt("secret", paying(1), 0));
  await build(wallet, paying(2));
  return wallet;
};

/** Has a transaction built and signed, and its publishing fail. */
const failToPublish = async () => {
  const wallet = openWallet();
  const { store, answers } = wallet;
  await build(wallet, paying(1));
  answers.publishTransaction = () => Promise.reject("9 FAILED_PRECONDITION: no peers");
  // The lookup after the failure must say clearly that the transaction is unknown; only then does
  // the original error stand and `PUBLISHTX_FAILED` follow.
  answers.getTransaction = async () => {
    throw "5 NOT_FOUND: item does not exist";
  };
  // `sendSigned` is the last part of signing, so the attempt that normally precedes it is
  // dispatched by hand.
  store.dispatch({ type: "SIGNTX_ATTEMPT" });
  store.dispatch(sendSigned(paying(1)));
  // `sendSigned` publishes in the background and returns no promise to await, so the flag shows
  // when publishing has ended.
  await eventually(() => expect(wallet.control().publishTransactionRequestAttempt).toBe(false));
  return wallet;
};

it("counts a transaction as sent if the wallet lists it, although the daemon's answer was lost", async () => {
  const { store, answers, control } = openWallet();
  answers.publishTransaction = () => Promise.reject(DROPPED);
  answers.getTransaction = async (_service, txHash) => ({ txHash }) as never;
  await store.dispatch(publishTransactionAttempt(paying(1)));
  // The daemon gave no hash. This one is computed from the decoded transaction, which is also how
  // the wallet was asked for it.
  expect(control().publishTransactionResponse).toMatch(/^[0-9a-f]{64}$/);
  expect(store.getState().snackbar.messages).toEqual([]);
});

it("keeps a signed transaction that could not be published, whatever is built meanwhile", async () => {
  const { store, asked, questions, control } = await failToPublish();
  // Neither a newer transaction nor a failed construction may displace the signed one: the form
  // has to publish the same transaction again, as a different one could pay twice.
  for (const answer of [constructed(paying(2)), undefined]) {
    const count = asked.length + 1;
    const building = store.dispatch(constructTransactionAttempt(0, 0, to("a"), false));
    await questions(count);
    if (answer) asked.at(-1)!.answer(answer);
    else asked.at(-1)!.refuse(new Error("wallet: insufficient balance"));
    await building;
    expect(control()).toMatchObject({
      constructTxRequestAttempt: false,
      constructTxLowBalance: false,
      constructTxResponse: { rawTx: paying(1), signedTransaction: paying(1) },
    });
  }
  store.dispatch(clearTransaction());
  expect(control().constructTxResponse).toBeUndefined();
});

it.each([
  { what: "signing it failed", prepare: failToSign },
  { what: "publishing it failed", prepare: failToPublish },
  { what: "it was signed on another machine", prepare: buildTwice },
])("counts a transaction as sent as soon as the wallet reports it, although $what", async ({ prepare }) => {
  const { store, control } = await prepare();
  // Computed as `recognizeSent` does it for each built transaction, so the two can match.
  const txHash = transactionHash(decodeRawTransaction(hexToBytes(paying(1))));
  store.dispatch(recognizeSent([{ txHash: "another" }]));
  // An unrelated transaction must leave the form alone. After the match the form is emptied even
  // where it already shows the second transaction, because that one would repeat the payment.
  expect(control().constructTxResponse).toBeDefined();
  store.dispatch(recognizeSent([{ txHash }]));
  expect(control()).toMatchObject({ publishTransactionResponse: txHash, constructTxResponse: undefined });
});

it.each([
  { network: "testnet" as const, lines: 1 },
  { network: "mainnet" as const, lines: 0 },
])("logs a refused signature on $network in $lines lines, never with the passphrase", async ({ network, lines }) => {
  const { store, answers } = openWallet();
  const log = vi.fn();
  Object.assign(answers, { log });
  const { currentSettings } = store.getState().settings;
  store.dispatch({ type: "SETTINGS_SAVE", settings: { ...currentSettings, network } });
  await store.dispatch(signTransactionAttempt("secret", "00", 5));
  expect(log).toHaveBeenCalledTimes(lines);
  // Searches all arguments of all calls, so the passphrase would be found inside the logged
  // details as well.
  expect(JSON.stringify(log.mock.calls)).not.toContain("secret");
  expect(store.getState().control.signTransactionRequestAttempt).toBe(false);
});

it("sends only plausible addresses to the wallet for validation", async () => {
  const { store, answers } = openWallet();
  const { currentSettings } = store.getState().settings;
  store.dispatch({ type: "SETTINGS_SAVE", settings: { ...currentSettings, network: "testnet" } });
  // The fake wallet accepts everything, so the refusal of the empty address below can only come
  // from the format check that runs before it.
  answers.validateAddress = async () => ({ isValid: true, isMine: true }) as never;
  await expect(store.dispatch(validateAddress(""))).resolves.toEqual({ isValid: false, error: ERR_INVALID_ADDR_EMPTY });
  await expect(store.dispatch(validateAddress(TestNetParams.TreasuryAddress))).resolves.toMatchObject({
    isValid: true,
    error: null,
  });
});
