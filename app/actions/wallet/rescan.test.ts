/** Rescans a wallet for missed transactions, with the simulated daemon. */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE } from "#test/page/launch.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import { setAccountsPass } from "../accounts/accountPassphrases.ts";
import { getMessageVerificationServiceAttempt } from "../core/walletServiceConnections.ts";
import { signMessageAttempt, verifyMessageAttempt } from "../privacy/signedMessages.ts";
import { discoverUsageAttempt, rescanAttempt, rescanCancel } from "./rescan.ts";

// Vitest moves this call above the imports, so the modules imported above get the test bridge as
// well.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let home: Home;
let page: Launched;
beforeEach(() => {
  vi.spyOn(console, "error").mockReturnValue();
  shortenPauses();
});
// All tests share this one wallet and page, so notices and state from an earlier test can still be
// there in the next. This is why later tests look at the last notice only.
beforeAll(async () => {
  home = await createHome();
  page = launch(home);
  await page.create("searching");
  await page.openWallet();
});
afterAll(() => home.remove());

const state = () => page.store.getState();
/**
 * A message without an id becomes false instead of being left out, so each entry keeps its
 * position and `at(-1)` really is the latest notice.
 */
const notices = () => state().snackbar.messages.map(({ message }) => "id" in message && message.id);

it("finds used addresses, rescans, and loads the data of the first screens", async () => {
  await page.store.dispatch(discoverUsageAttempt("40"));
  expect(notices()).toContain("discoverAddress.success");
  // The command resolves while the rescan it started is still running: the request is in the state
  // at this point, and the next line waits for it to disappear.
  expect(state().control.rescanRequest).toEqual({ beginHeight: 0 });
  await eventually(() => expect(state().control.rescanRequest).toBeUndefined());
  await eventually(() => expect(state().grpc.recentRegularTransactions).toHaveLength(1));
});

it("shows the error of a rescan that breaks off, and no longer shows it as running", async () => {
  // Has to be ordered before the rescan starts, since it applies to the next call of that name.
  await home.control.refuseNext({ program: "vavidurid", call: "Rescan" }, "peer lost");
  await expect(page.store.dispatch(rescanAttempt(0))).rejects.toContain("peer lost");
  expect(state().control).toMatchObject({ rescanRequest: undefined, rescanCall: undefined });
  expect(notices().at(-1)).toBe("rescan.failed");
});

it("can be cancelled at once", async () => {
  // the daemon may still receive this call: a refusal that was ordered later would apply to it
  const rescanning = page.store.dispatch(rescanAttempt());
  // The rescan is deliberately not awaited before this. The request must be gone right after the
  // cancel, without waiting for the daemon, and the awaited command must then resolve, whereas a
  // refused rescan rejects.
  page.store.dispatch(rescanCancel());
  expect(state().control.rescanRequest).toBeUndefined();
  await rescanning;
});

it("signs a message, and verifies it", async () => {
  const { dispatch } = page.store;
  await dispatch(setAccountsPass(PASSPHRASE));
  await dispatch(getMessageVerificationServiceAttempt());
  const { address } = state().control.getNextAddressResponse!;
  const signature = await dispatch(signMessageAttempt(address, "hello", PASSPHRASE));
  expect(state().grpc.getSignMessageSignature).toBe(signature);
  // The signature belongs to "hello". The second text differs by one letter and must give `valid:
  // false`, which shows that the answer depends on the message.
  for (const message of ["hello", "hullo"]) {
    await dispatch(verifyMessageAttempt(address, message, signature!));
    expect(state().grpc.getVerifyMessageResponse).toEqual({ valid: message === "hello" });
  }
  // A wrong passphrase doesn't reject: the command resolves without a signature, and the failure
  // shows only as a notice.
  await expect(dispatch(signMessageAttempt(address, "hello", "wrong"))).resolves.toBeUndefined();
  expect(notices().at(-1)).toBe("errors.wrongPassphrase");
});
