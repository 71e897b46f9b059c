/*
 * Checks that late answers don't overwrite what a form shows now. The fake wallet holds each
 * signing and verifying call until the test answers it, so the test decides how answers and new
 * requests interleave. A request and a cleared form both outdate the earlier requests of their
 * kind. The last test covers texts that are refused before the daemon is asked.
 */
import { base64 } from "@scure/base";
import { expect, it, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { heldCalls, lockedAccounts, openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import {
  signMessageAttempt,
  signMessageCleanStore,
  verifyMessageAttempt,
  verifyMessageCleanStore,
} from "./signedMessages.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * 65 bytes leave two over after the groups of three, so the text ends in one "=" and has unused
 * bits before it.
 */
const SIGNATURE = base64.encode(new Uint8Array(65).fill(7));

const openWallet = () => {
  const balances = [testAccount(0, "default")];
  const signing = heldCalls<[service: string, address: string, message: string], { signature: string }>();
  const verifying = heldCalls<
    [service: string, address: string, message: string, signature: string],
    { valid: boolean }
  >();
  const answers = {
    ...lockedAccounts(balances).answers,
    // Signing unlocks the account that this answer names, so it must be one of the accounts in
    // `balances`.
    validateAddress: async () => ({ isValid: true, isMine: true, accountNumber: 0 }) as never,
    signMessage: signing.call,
    verifyMessage: verifying.call,
  };
  const { store } = openFakeWallet(answers, { grpc: { balances, messageVerificationService: "verification" } });
  return { store, signing: signing.asked, verifying: verifying.asked, messages: () => store.getState().grpc };
};

it("does not show a signature that arrives after its form was closed", async () => {
  const { store, signing, messages } = openWallet();
  const first = store.dispatch(signMessageAttempt("address", "first", "right"));
  // The address check and the unlock come first, so the signing call arrives only after some
  // waiting.
  await eventually(() => expect(signing).toHaveLength(1));
  store.dispatch(signMessageCleanStore);
  const second = store.dispatch(signMessageAttempt("address", "second", "right"));
  await eventually(() => expect(signing).toHaveLength(2));
  // The daemon answers in hex and the caller gets base64: the byte 01 becomes "AQ==", and 02 below
  // becomes "Ag==".
  signing[0]!.answer({ signature: "01" });
  // the caller still receives the signature
  expect(await first).toBe("AQ==");
  // The attempt that still counts as running is the second one; the first answer must not end it.
  expect(messages()).toMatchObject({ getSignMessageRequestAttempt: true, getSignMessageSignature: undefined });
  signing[1]!.answer({ signature: "02" });
  await second;
  expect(messages()).toMatchObject({ getSignMessageRequestAttempt: false, getSignMessageSignature: "Ag==" });
});

it("does not show the result of a verification after the next one was started", async () => {
  const { store, verifying, messages } = openWallet();
  const first = store.dispatch(verifyMessageAttempt("address", "first", SIGNATURE));
  store.dispatch(verifyMessageCleanStore);
  const second = store.dispatch(verifyMessageAttempt("address", "second", SIGNATURE));
  // No waiting is needed here: verifying asks the wallet before its first pause.
  verifying[0]!.answer({ valid: true });
  await first;
  expect(messages().getVerifyMessageResponse).toBeUndefined();
  verifying[1]!.answer({ valid: false });
  await second;
  expect(messages().getVerifyMessageResponse).toEqual({ valid: false });
});

it.each([
  { what: "no Base64", signature: "not a signature" },
  // the last base64 character has two unused bits that are not zero
  { what: "another text for the same bytes", signature: SIGNATURE.replace(/c=$/, "d=") },
])("refuses $what as a signature", async ({ signature }) => {
  // Guards the replacement above: if the text did not end in "c=", it would stay unchanged and the
  // case would test a valid signature.
  expect(signature).not.toBe(SIGNATURE);
  const { store, verifying, messages } = openWallet();
  await store.dispatch(verifyMessageAttempt("address", "message", signature));
  expect(verifying).toHaveLength(0);
  expect(String(messages().getVerifyMessageError)).toContain("not valid Base64");
});
