/** Payments between two wallets on one machine, while daemons are killed and wallets closed. */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Question } from "#app/constants/channels.ts";
import { UNIT_DIVISOR as COIN } from "#app/constants/tavrel.ts";
import { lnPaymentEntries, paymentStatus } from "#app/selectors/ln.ts";
import { PEERS } from "#simnet/zerira/peers.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE } from "#test/page/launch.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import { setAccountsPass } from "../ControlActions.ts";
import * as lightning from "../LNActions.ts";
import { closeWalletRequest } from "../wallet/walletClosing.ts";

// Vitest moves this call above the imports, so the action modules get the test bridge too.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * One home and one page serve all tests, which therefore build on each other: the invoices that
 * one test adds are counted by the last one.
 */
let home: Home;
let page: Launched;
/**
 * Reads the state anew at each call, so inside eventually it sees changes that a stored value
 * would miss.
 */
const ln = () => page.store.getState().ln;
const noticeIds = () =>
  page.store.getState().snackbar.messages.flatMap(({ message }) => ("id" in message ? [message.id] : []));

/**
 * The account number 0 is passed only while no node wallet exists; for an existing one it is left
 * undefined. The state must therefore be up to date before this runs.
 */
const start = () => page.store.dispatch(lightning.startZerira(PASSPHRASE, false, ln().exists ? undefined : 0));

/** Opens a new wallet with a node that can send and receive one coin. */
const createNode = async (name: string) => {
  await page.create(name);
  await page.openWallet();
  await page.store.dispatch(setAccountsPass(PASSPHRASE));
  await start();
  // The 5 coins have to be mined before the channel opens, which takes 3 of them and puts 1.5 on
  // the other side. That is why payments work in both directions.
  await home.control.pay(await page.ln.newAddress(ln().client!), 5 * COIN);
  await home.control.mine();
  await page.store.dispatch(lightning.openChannel(PEERS[0]!.key, 3 * COIN, 1.5 * COIN));
  await home.control.mine(2);
  await eventually(() => expect(ln().channels).toMatchObject([{ active: true }]));
};

const leaveWallet = async () => {
  await page.store.dispatch(closeWalletRequest());
  page.show();
};

const reopen = async (name: string) => {
  await leaveWallet();
  await page.choose(name);
  await page.openWallet();
  // Without this wait, start could still read exists as unset and pass account 0, as for a new
  // node.
  await eventually(() => expect(ln().exists).toBe(true));
};

/**
 * Makes the user refuse each confirmation until the returned function is called. The answers
 * belong to the shared page, so without that call later tests would have their payments declined
 * too.
 */
const decline = () => {
  const { answers } = page;
  const accepting = answers["fill-confirmation-dialog-contents"];
  answers["fill-confirmation-dialog-contents"] = ({ id }: Question) =>
    page.emit("confirmation-webframe-reply", id, false);
  return () => {
    answers["fill-confirmation-dialog-contents"] = accepting;
  };
};

beforeEach(shortenPauses);
beforeAll(async () => {
  home = await createHome();
  page = launch(home);
  await createNode("first");
});
afterAll(() => home.remove());

// In the first case the request asks for a quarter of a coin, so the whole coin given is ignored.
// In the second it names nothing, so the given eighth is paid.
it.each([
  { request: "an amount, whatever the page says", asked: COIN / 4, given: COIN, paid: COIN / 4 },
  { request: "no amount", asked: 0, given: COIN / 8, paid: COIN / 8 },
])(
  "asks the user to confirm the amount and the fee of a payment request with $request",
  async ({ asked, given, paid }) => {
    const request = home.control.createInvoice(asked, "tea & <b>cake</b>");
    const answer = await page.store.dispatch(lightning.sendPayment(request, given));
    const { hopsList, totalFees } = answer!.paymentRoute!;
    // The last hop forwards what the receiver gets, without the fees.
    expect(hopsList.at(-1)!.amtToForward).toBe(paid);
    const { texts } = page.confirmations.at(-1)!;
    // For a quarter of a coin this is "0.25000 TAV", for an eighth "0.12500 TAV".
    expect(texts).toContain(`${(paid / COIN).toFixed(5)} TAV`);
    expect(texts.join("")).toContain(`Expected fee, in addition:\u00a0${(totalFees / COIN).toFixed(8)} TAV`);
    // The description comes from whoever wrote the request, so its markup has to appear as plain
    // text, character for character.
    expect(texts).toContain("tea & <b>cake</b>");
    expect(texts).toContain(request);
  },
);

it("pays nothing when the user declines, or when no amount is given", async () => {
  // Loads the balances first, so that the comparison at the end isn't made with figures from
  // before an earlier payment.
  await page.store.dispatch(lightning.updateLNChannelBalances());
  const before = ln().channelBalances;
  const accept = decline();
  const request = home.control.createInvoice(COIN);
  await expect(page.store.dispatch(lightning.sendPayment(request))).resolves.toBeUndefined();
  accept();
  // The count of dialogs must stay the same: a request without an amount is refused before the
  // user is asked anything.
  const shown = page.confirmations.length;
  const open = home.control.createInvoice(0);
  await expect(page.store.dispatch(lightning.sendPayment(open))).rejects.toThrow("names no amount");
  expect(page.confirmations).toHaveLength(shown);
  await page.store.dispatch(lightning.updateLNChannelBalances());
  expect(ln().channelBalances).toEqual(before);
  // An entry is added only once the bridge has returned a stream, so neither attempt leaves one
  // behind.
  expect(ln().outstandingPayments).toEqual({});
});

it("sends no second payment through the stream of a confirmed one", async () => {
  // Calls the bridge directly, because the sendPayment command keeps the stream to itself and
  // cancels it after success.
  const stream = await page.ln.sendPayment(ln().client!, home.control.createInvoice(COIN / 100));
  const paid: unknown[] = [];
  stream.on("data", ({ paymentHash }) => paid.push(paymentHash));
  await eventually(() => expect(paid).toHaveLength(1));
  const unconfirmed = home.control.createInvoice(COIN / 50);
  // The cast gets a write past the type checker that the stream's type does not offer in this
  // form.
  stream.write({ paymentRequest: unconfirmed } as never);
  // the daemon pays one request after the other, so the next one shows that it did not get the second
  const next = await page.store.dispatch(lightning.sendPayment(home.control.createInvoice(COIN / 100)));
  // The request that was never confirmed is known only by its text, so its hash is decoded to look
  // for it in the list.
  const { paymentHash } = await page.ln.decodePayReq(ln().client!, unconfirmed);
  const hashes = (await page.ln.listPayments(ln().client!)).map((payment) => payment.paymentHash);
  expect(next).toBeDefined();
  expect(hashes).not.toContain(paymentHash);
});

/** Sends a payment that stays in flight for a second, then succeeds or is refused; returns when the daemon has it. */
const paySlowly = async (refusal?: string) => {
  const target = { program: "zerira", call: "Payment" };
  // The order has to be placed before the payment is sent, since it applies to the call that
  // arrives next. Without a refusal the call is only delayed.
  await home.control.network.ask("order", {
    ...target,
    delayMs: 1000,
    refuse: refusal ? { message: refusal } : undefined,
  });
  const request = home.control.createInvoice(COIN / 10, "slow");
  const { paymentHash } = await page.store.dispatch(lightning.decodePayRequest(request));
  const paying = page.store.dispatch(lightning.sendPayment(request));
  // The payment may reject before the test looks at it. This handler keeps that from counting as
  // an unhandled rejection, while the test can still await the same promise.
  paying.catch(() => {});
  // The order disappears once the call has arrived, so from here on the payment is in flight. The
  // next wait is for the page to list it as outstanding.
  await eventually(() => expect(home.control.network.chain.orders.size).toBe(0));
  await eventually(() => expect(ln().outstandingPayments).toHaveProperty(paymentHash));
  // The promise travels inside an object: returned bare, it would be awaited by this async
  // function, and the payment would be over before the test goes on.
  return { request, paymentHash, paying };
};
const statusOf = (hash: string) => {
  const entry = lnPaymentEntries(page.store.getState()).find(({ paymentHash }) => paymentHash === hash);
  return entry && paymentStatus(entry);
};

it.each([
  { end: "succeeds", status: "confirmed" },
  { end: "fails", status: "failed", refusal: "no route" },
])(
  "a payment without a stream is pending until it $end, and can't be sent again before",
  async ({ status, refusal }) => {
    const { request, paymentHash, paying } = await paySlowly(refusal);
    // Losing the stream rejects the caller but keeps the outstanding entry. That entry blocks a
    // second attempt, and watchPayment removes it only when the daemon's list shows the end.
    await home.control.loseStream({ program: "zerira", call: "SendPayment" });
    await expect(paying).rejects.toBeDefined();
    await expect(page.store.dispatch(lightning.sendPayment(request))).rejects.toThrow("already under way");
    expect(statusOf(paymentHash)).toBe("pending");
    await eventually(() => expect(statusOf(paymentHash)).toBe(status));
    expect(ln().outstandingPayments).toEqual({});
  },
);

it("a payment in flight is pending again after the page was reloaded", async () => {
  const { paymentHash } = await paySlowly();
  // the reloaded page knows nothing of it
  page.store.dispatch({ type: "LNWALLET_SENDPAYMENT_SUCCESS", rhashHex: paymentHash });
  // Finds the payment in flight in the daemon's list and enters it again. The first stream is
  // still followed, so either it or watchPayment may report the end.
  await page.store.dispatch(lightning.resumePayments());
  expect(statusOf(paymentHash)).toBe("pending");
  await eventually(() => expect(statusOf(paymentHash)).toBe("confirmed"));
});

it("offers a new start when the daemon was killed, and shows all payments afterwards", async () => {
  // Brings the channels up to date with the earlier payments before they are kept for comparison.
  await page.store.dispatch(lightning.updateChannelList());
  const { payments, channels } = ln();
  await home.lightning.stop();
  // The page notices the loss by itself: a stream ends, and after the delay the check for
  // credentials finds no daemon.
  await eventually(() => expect(ln()).toMatchObject({ active: false, exists: true }));
  expect(noticeIds()).toContain("ln.ntf.connectFailed");
  await start();
  await eventually(() => expect(ln().payments).toHaveLength(payments.length));
  await eventually(() => expect(ln().channels[0]!.localBalance).toBe(channels[0]!.localBalance));
});

it("receives payments from another wallet, also while its own wallet is closed", async () => {
  const add = (memo: string) => page.store.dispatch(lightning.addInvoice(memo, COIN / 5));
  // Added one after the other, bread is the older invoice, which is why the list expected below
  // begins with milk.
  const [bread, milk] = [await add("bread"), await add("milk")];
  await page.store.dispatch(lightning.cancelInvoice(milk.rHash));
  await leaveWallet();

  await createNode("second");
  // The second wallet must not show the lists that the store held for the first.
  expect(ln()).toMatchObject({ invoices: [], payments: [] });
  await page.store.dispatch(lightning.sendPayment(bread.paymentRequest));
  await expect(page.store.dispatch(lightning.sendPayment(bread.paymentRequest))).rejects.toThrow("already paid");
  await expect(page.store.dispatch(lightning.sendPayment(milk.paymentRequest))).rejects.toThrow("canceled the invoice");

  await reopen("first");
  await start();
  await eventually(() =>
    expect(ln().invoices).toMatchObject([
      { memo: "milk", status: "canceled" },
      { memo: "bread", status: "settled", amtPaidAtoms: COIN / 5 },
    ]),
  );
});

it("closing the wallet during a start stops the daemon", async () => {
  await leaveWallet();
  await page.create("third");
  await page.openWallet();
  await page.store.dispatch(setAccountsPass(PASSPHRASE));
  // Ten minutes are far longer than the test, so the start hangs at this call until the wallet is
  // closed.
  await home.control.delayNext({ program: "zerira", call: "NewAddress" }, 600_000);
  const starting = page.store.dispatch(lightning.startZerira(PASSPHRASE, false, 0));
  await eventually(() => expect(home.control.network.chain.orders.size).toBe(0));
  expect(ln().startupStage).toBe(lightning.LNWALLET_STARTUPSTAGE_CONNECT);
  await leaveWallet();
  await expect(starting).rejects.toThrow("the wallet was closed");
  await eventually(() => expect(home.lightning.answers["zerira-creds"]()).toBeUndefined());
  // An interrupted start must not be recorded as an existing node, or the next one would not
  // create it.
  expect(home.configOf("third").ln_wallet_exists).toBeFalsy();

  await page.choose("first");
  await page.openWallet();
  // Nothing of the interrupted start may carry over into another wallet, or the page would show it
  // as starting.
  await eventually(() => expect(ln()).toMatchObject({ exists: true, startAttempt: false, active: false }));
  await start();
  // These are bread and milk from the test before.
  await eventually(() => expect(ln().invoices).toHaveLength(2));
});
