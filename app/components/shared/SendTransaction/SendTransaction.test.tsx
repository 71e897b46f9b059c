// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, within } from "@testing-library/react";
import fc from "fast-check";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { updateAccount } from "#app/actions/accounts/balances.ts";
import type { WalletBridge } from "#app/bridge.ts";
import type { ConstructedTransaction } from "#app/constants/records.ts";
import { MainNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { selializeNoWitnessEncode } from "#app/helpers/msgTx.ts";
import { SendRow } from "#test/gallery/SendRow.tsx";
import { sampleAccounts } from "#test/gallery/sampleWallet.ts";
import { drawPage } from "#test/page/draw.tsx";
import { heldCalls, openFakeWallet } from "#test/page/fakeWallet.ts";
import { testState } from "#test/page/testState.ts";
import SendTransaction from "./index.ts";

// Vitest moves this call above the imports, so the form's own modules get the test bridge too.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

beforeEach(() => {
  // Only these two are faked, so that the tests control the form's delays; `Date` and intervals
  // stay real.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
});
afterEach(() => {
  // Unmounts while the clock is still fake, so that a timer cleared on unmount is cleared by the
  // clock that set it.
  cleanup();
  vi.useRealTimers();
});

/**
 * Twenty equal bytes stand in for a key hash. `checkEncode` makes a main network address of them,
 * and each byte gives a different one.
 */
const addressOf = (byte: number) => checkEncode(new Uint8Array(20).fill(byte), MainNetParams.PubKeyHashAddrID);
const [alice, bob, carol] = [1, 2, 3].map(addressOf) as [string, string, string];

/** What a transaction pays, or what the form shows: both have this type, so that they can be compared. */
type Payment = { account: string; outputs: { destination: string; amount: number | "all" }[] };

/** Renders the form with a fake daemon, which answers each call when the test says so, in any order. */
const openForm = (changes: Parameters<typeof testState>[0] = {}) => {
  // Held calls stay pending until a test answers or refuses them through `asked`.
  const checks = heldCalls<unknown[], { isValid: boolean }>();
  const constructions = heldCalls<unknown[], ConstructedTransaction>();
  /** the paid outputs by transaction */
  const built = new Map<string, Payment>();
  // What reached `signTransaction`, translated back from the raw transaction to the payment it was
  // built for.
  const signed: Payment[] = [];
  // Incremented before use: the first own address ends in 101, the next in 102.
  let addresses = 100;

  // Both kinds of construction end here, so tests find them in one queue.
  const construct = async (payment: Payment) => {
    // A refusal throws here, so a failed construction leaves no entry in `built`.
    const isEnough = await constructions.call(payment);
    // Inputs and outputs are empty, so the lock time alone makes each transaction different: 1 for
    // the first one answered, 2 for the second. With equal bytes, a later payment would overwrite
    // an earlier one in `built`. No `await` stands between reading the size and adding the entry,
    // so no number is used twice.
    const lockTime = built.size + 1;
    const unsignedTransaction = rawToHex(
      selializeNoWitnessEncode({ version: 1, inputs: [], outputs: [], lockTime, expiry: 0 }),
    );
    built.set(unsignedTransaction, payment);
    return { ...isEnough, unsignedTransaction };
  };
  // Account numbers serve as indexes, so the sample accounts have to be listed by number.
  const nameOf = (number: number) => sampleAccounts[number]!.accountName;
  const answers = {
    validateAddress: checks.call,
    constructTransaction: (_service: string, account: number, _confirmations: number, outputs: Payment["outputs"]) =>
      construct({ account: nameOf(account), outputs }),
    // Here the output comes wrapped in `data` and has no amount; "all" records that.
    constructSendAllTransaction: (
      _service: string,
      account: number,
      _confirmations: number,
      [output]: { data: { destination: string } }[],
    ) => construct({ account: nameOf(account), outputs: [{ destination: output!.data.destination, amount: "all" }] }),
    // The account's name comes first, so that `asShown` can tell whose address it is.
    getNextAddress: async (_service: string, account: number) => ({ address: `${nameOf(account)} ${++addresses}` }),
    unlockAccount: async () => true,
    lockAccount: async () => true,
    getAccounts: async () => {
      throw new Error("not now");
    },
    // Records the payment and then refuses, so nothing is published and a random run can go on
    // with the same form.
    signTransaction: async (_service: string, _decoder: string, transaction: string) => {
      signed.push(built.get(transaction)!);
      throw new Error("User rejected confirmation");
    },
  };
  // Animations are off, so that no test has to wait for a removed row to fade out.
  const { currentSettings } = testState().settings;
  // `grpc` is merged, so a test can add to it and keep the sample accounts, whereas `settings`
  // replaces one given in `changes`.
  const page = openFakeWallet(answers as unknown as Partial<WalletBridge>, {
    ...changes,
    grpc: { balances: sampleAccounts, ...changes.grpc },
    settings: { currentSettings: { ...currentSettings, uiAnimations: false } },
  });
  drawPage(<SendTransaction SendOutputRow={SendRow} styles={{}} />, page);
  return { ...page, checks, constructions, signed };
};

/**
 * One record serves for all constructions, because `construct` adds the transaction. The size is
 * what the first test looks for.
 */
const estimate = {
  changeIndex: -1,
  totalAmount: 1,
  totalOutputAmount: 1,
  totalPreviousOutputAmount: 2,
  estimatedSignedSize: 250,
} as ConstructedTransaction;

/**
 * A pause of 0 is useful too: it lets answered promises reach the form, and `act` applies the
 * resulting renders.
 */
const passes = (pauseMs: number) => act(() => vi.advanceTimersByTimeAsync(pauseMs));
const fields = (label: string) => screen.queryAllByLabelText<HTMLInputElement>(label);
/**
 * The index wraps around: 2 with two fields means the first. Without such a field nothing happens,
 * so a random step fits any state of the form.
 */
const type = (label: string, at: number, value: string) => {
  const all = fields(label);
  if (all.length > 0) fireEvent.change(all[at % all.length]!, { target: { value } });
};
/**
 * Skips disabled buttons, as a user has to, and does nothing if none is left. A fixed test
 * therefore notices a missing button only at a later expectation.
 */
const click = (name: string, at = 0) => {
  const all = screen.queryAllByRole<HTMLButtonElement>("button", { name }).filter(({ disabled }) => !disabled);
  if (all.length > 0) fireEvent.click(all[at % all.length]!);
};
/**
 * Throws unless exactly one button has this name; the match is exact, so "Send all" doesn't count.
 */
const send = () => screen.getByRole<HTMLButtonElement>("button", { name: "Send" });

it("builds one transaction shortly after the last change, and shows its cost", async () => {
  const { checks, constructions } = openForm();
  type("Amount", 0, "1.5");
  await passes(200);
  type("Send to", 0, alice);
  checks.asked[0]!.answer({ isValid: true });
  await passes(0);
  // The address was typed at 200 ms, so this ends at 499. A delay counted from the amount would
  // have ended at 300 and failed the next line; the last millisecond completes the 300 after the
  // address.
  await passes(299);
  expect(constructions.asked).toHaveLength(0);
  await passes(1);
  const payment = { account: "default", outputs: [{ destination: alice, amount: 1.5 * UNIT_DIVISOR }] };
  expect(constructions.asked.map(({ args }) => args)).toEqual([[payment]]);
  // The construction is still unanswered, so there is no cost to show yet.
  expect([send().disabled, screen.getByText(/Bytes/).parentElement?.textContent]).toEqual([true, "0 Bytes"]);
  constructions.asked[0]!.answer(estimate);
  await passes(0);
  expect([send().disabled, screen.getByText(/Bytes/).parentElement?.textContent]).toEqual([false, "250 Bytes"]);
});

it("ignores the validation of an address that is no longer in its field", async () => {
  const { checks } = openForm();
  type("Send to", 0, alice);
  type("Send to", 0, bob);
  // Answered in reverse: the late refusal concerns alice, whose address has been replaced by
  // bob's. Carol's refusal below shows that one for the current address does count.
  checks.asked[1]!.answer({ isValid: true });
  checks.asked[0]!.answer({ isValid: false });
  await passes(0);
  expect(screen.queryByRole("alert")).toBeNull();
  type("Send to", 0, carol);
  checks.asked[2]!.answer({ isValid: false });
  await passes(0);
  expect(screen.getByRole("alert").textContent).toBe("Please enter a valid address");
});

it.each([
  { typed: "0", error: "Please enter a valid amount (> 0)" },
  { typed: "", error: "Please enter a valid amount" },
  { typed: "21000001", error: "Please enter a valid amount" },
])("the amount '$typed' shows: $error", async ({ typed, error }) => {
  openForm();
  // Makes the empty text a real change: React reports none if the field's value stays the same.
  type("Amount", 0, "5");
  type("Amount", 0, typed);
  expect([fields("Amount")[0]!.value, screen.getByRole("alert").textContent]).toEqual([typed, error]);
});

it("is reset once its transaction is published, but not by an earlier one", async () => {
  // This response is in the store before the form opens and must not clear it.
  const { store, checks } = openForm({ control: { publishTransactionResponse: "an older one" } });
  click("Add output");
  type("Amount", 0, "1");
  type("Send to", 0, alice);
  checks.asked[0]!.answer({ isValid: true });
  await passes(0);
  expect(fields("Amount").map(({ value }) => value)).toEqual(["1", ""]);
  act(() => void store.dispatch({ type: "PUBLISHTX_SUCCESS", hash: "this one", changeScriptByAccount: {} }));
  // Two rows have become one, hence one empty amount and one empty address.
  expect([fields("Amount"), fields("Send to")].flat().map(({ value }) => value)).toEqual(["", ""]);
});

it("builds nothing for a hidden own account, because the form does not show it", async () => {
  const { store, constructions } = openForm({
    control: { getNextAddressResponse: { address: "savings 1", accountNumber: 1 } as never },
  });
  click("Send to own account");
  type("Amount", 0, "1");
  await passes(300);
  expect(constructions.asked).toHaveLength(1);
  constructions.asked[0]!.answer(estimate);
  await passes(0);
  expect(send().disabled).toBe(false);
  // The destination disappears after a valid transaction was built for it.
  act(() => void store.dispatch(updateAccount({ accountNumber: 1, hidden: true })));
  await passes(300);
  // Answered calls stay in `asked`, so 1 means that nothing was built after the account was
  // hidden.
  expect([constructions.asked.length, send().disabled]).toEqual([1, true]);
});

it("shows that the balance is too low until the form changes", async () => {
  const { checks, constructions } = openForm();
  type("Amount", 0, "1");
  type("Send to", 0, alice);
  checks.asked[0]!.answer({ isValid: true });
  await passes(0);
  await passes(300);
  constructions.asked[0]!.refuse(new Error("wallet.NewUnsignedTransaction: insufficient balance"));
  await passes(0);
  // `expect.anything()` matches whatever isn't null or undefined: here, the message that was
  // found.
  expect([screen.queryByText("Insufficient funds"), send().disabled]).toEqual([expect.anything(), true]);
  type("Amount", 0, "0.5");
  expect(screen.queryByText("Insufficient funds")).toBeNull();
});

it("publishes a signed transaction again, instead of another one, until the form is edited", async () => {
  const { store, answers, checks, constructions } = openForm();
  const publishing = heldCalls<unknown[], { transactionHash: string }>();
  // Replaces the refusing answer, so that this test gets as far as publishing.
  answers.signTransaction = async (_service, _decoder, transaction) => ({ transaction, unsignedInputIndexes: [] });
  answers.publishTransaction = publishing.call;
  // The wallet doesn't know the transaction, so the failed publishing leaves its fate open.
  answers.getTransaction = () => Promise.reject("5 NOT_FOUND: item does not exist");
  const complete = async (amount: string) => {
    type("Amount", 0, amount);
    type("Send to", 0, alice);
    await answerOne(checks.asked, { isValid: true });
    await passes(300);
    await answerOne(constructions.asked, estimate);
  };
  const sign = async () => {
    click("Send");
    fireEvent.change(screen.getByLabelText("Private Passphrase"), { target: { value: "secret" } });
    fireEvent.click(screen.getByRole("button", { name: "Continue" }));
    // Signing and publishing wait for several answers in a row, and each turn lets the pending
    // ones through.
    for (let turn = 0; turn < 10; turn++) await passes(0);
  };
  await complete("1");
  await sign();
  const [first] = publishing.asked;
  first!.refuse("9 FAILED_PRECONDITION: no peers");
  for (let turn = 0; turn < 5; turn++) await passes(0);
  screen.getByText(/may have been sent/);

  // A new balance alone must not replace the signed transaction. `complete` removed its
  // construction from `asked`, so 0 means that none was added.
  act(() => void store.dispatch(updateAccount({ accountNumber: 0, spendable: 5 * UNIT_DIVISOR })));
  await passes(300);
  expect(constructions.asked).toHaveLength(0);
  click("Send");
  await passes(0);
  // No passphrase was entered this time: the same signed bytes are published again.
  expect(publishing.asked[1]!.args).toEqual(first!.args);
  publishing.asked[1]!.refuse("9 FAILED_PRECONDITION: no peers");
  for (let turn = 0; turn < 5; turn++) await passes(0);

  // An edit ends the repetition: the notice goes away, and the next publishing has other
  // arguments.
  await complete("2");
  expect(screen.queryByText(/may have been sent/)).toBeNull();
  await sign();
  expect(publishing.asked[2]!.args).not.toEqual(first!.args);
  publishing.asked[2]!.answer({ transactionHash: "sent" });
  await passes(0);
  screen.getByText("The transaction was sent.");
  type("Amount", 0, "3");
  expect(screen.queryByText("The transaction was sent.")).toBeNull();
});

/** The visible content of the form. */
const shown = (): Payment => {
  // Reads the page, not the store, because the property is about what the user sees.
  const names = sampleAccounts.map(({ accountName }) => accountName);
  const accounts = names
    .flatMap((name) => screen.queryAllByText(name))
    .sort((a, b) => (a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1));
  // In document order the source account comes first; a second name is there only when sending to
  // an own account.
  const [from, to] = accounts.map(({ textContent }) => textContent!);
  // Rounded because the product of a decimal fraction may not be a whole number. A missing amount
  // field becomes "all" below.
  const amounts = fields("Amount").map(({ value }) => Math.round(Number(value) * UNIT_DIVISOR));
  const destinations = to ? [to] : fields("Send to").map(({ value }) => value);
  return {
    account: from!,
    outputs: destinations.map((destination, at) => ({ destination, amount: amounts[at] ?? "all" })),
  };
};

/** The first word of an own address names its account. */
const asShown = ({ account, outputs }: Payment): Payment => ({
  account,
  outputs: outputs.map(({ destination, amount }) => ({ destination: destination.split(" ")[0]!, amount })),
});

type Form = ReturnType<typeof openForm>;

/** Answers a pending call of the daemon; `which` selects one, because they may be answered in any order. */
const answerOne = async <Answer,>(asked: { answer: (given: Answer) => void }[], given: Answer, which = 0) => {
  // Takes the call out, so that it can't be answered twice. With three pending, 7 selects index 1;
  // `|| 1` avoids a remainder by zero, and with none pending nothing is answered.
  asked.splice(which % (asked.length || 1), 1)[0]?.answer(given);
  await passes(0);
};

/**
 * The first three of each list are valid, which `complete` relies on; the rest are there to be
 * rejected.
 */
const typed = {
  Amount: ["1", "2", "0.5", "", "0", "22000000"],
  "Send to": [alice, bob, carol, "", "no address"],
} as const;

/** Random actions of the user and the daemon; `n` is any number. */
const steps: Record<string, (form: Form, n: number) => unknown> = {
  // 7 types "2" into the second field, or into the only one, since `type` wraps.
  amount: (_, n) => type("Amount", n % 3, typed.Amount[n % 6]!),
  address: (_, n) => type("Send to", n % 3, typed["Send to"][n % 5]!),
  add: () => click("Add output"),
  remove: (_, n) => click("Delete output", n),
  all: () => click("Send all"),
  notAll: () => click("Cancel sending all"),
  self: () => click("Send to own account"),
  others: () => click("Send to others"),
  // Fills every visible field with a valid value. With `n` = 1 and two rows, the amounts are "2"
  // and "0.5", the addresses bob and carol.
  complete: async ({ checks }, n) => {
    for (const at of fields("Amount").keys()) type("Amount", at, typed.Amount[(n + at) % 3]!);
    for (const at of fields("Send to").keys()) type("Send to", at, typed["Send to"][(n + at) % 3]!);
    while (checks.asked.length > 0) await answerOne(checks.asked, { isValid: true });
  },
  // 50 ms leaves the form's delay running; 300 completes it.
  rest: (_, n) => passes([50, 300, 300, 300][n % 4]!),
  // Multiples of five make the address invalid; `n` also selects which check is answered.
  check: ({ checks }, n) => answerOne(checks.asked, { isValid: n % 5 > 0 }, n),
  build: ({ constructions }) => answerOne(constructions.asked, estimate),
  // An odd `n` reports a low balance, an even one some other failure.
  fail: async ({ constructions }, n) => {
    constructions.asked.shift()?.refuse(new Error(n % 2 ? "wallet: insufficient balance" : "wallet: no"));
    await passes(0);
  },
};

// Goes straight to a form that can be sent, which single random steps would seldom reach.
steps.ready = async (form, n) => {
  await steps.complete!(form, n);
  await passes(300);
  await steps.build!(form, n);
};

/** Sends whenever the form allows it, sometimes with another answer of the daemon while the dialog is open. */
const signIfAllowed = async ({ signed, constructions }: Form, n: number): Promise<boolean> => {
  if (send().disabled) return false;
  // Read before the dialog opens, because its summary repeats account names and would confuse
  // `shown`.
  const before = shown();
  click("Send");
  const dialog = within(screen.getByRole("dialog"));
  fireEvent.change(dialog.getByLabelText("Private Passphrase"), { target: { value: "secret" } });
  // With an odd `n`, a pending construction completes behind the open dialog; the signature must
  // still match what was shown before.
  if (n % 2) await answerOne(constructions.asked, estimate);
  fireEvent.click(dialog.getByRole("button", { name: "Continue" }));
  // accounts are unlocked before and locked afterwards
  for (let turn = 0; turn < 5; turn++) await passes(0);
  // Exactly one signature is expected; `splice` also empties the list for the next step.
  expect(signed.splice(0).map(asShown)).toEqual([before]);
  return true;
};

it("signs only what it shows, whatever the user does while the daemon is slow", async () => {
  let signatures = 0;
  // The last three names are in the list twice, so they are drawn more often.
  const step = fc.tuple(fc.constantFrom(...Object.keys(steps), "ready", "rest", "build"), fc.nat());
  // Without `size`, fast-check would mostly keep the sequences well below `maxLength`.
  const anyOrder = fc.asyncProperty(fc.array(step, { minLength: 1, maxLength: 30, size: "max" }), async (order) => {
    const form = openForm();
    for (const [name, n] of order) {
      await steps[name]!(form, n);
      if (await signIfAllowed(form, n)) signatures++;
    }
  });
  // Each run renders a new form, so the old one has to go first, or the queries would find both.
  await fc.assert(
    anyOrder.afterEach(async () => cleanup()),
    { numRuns: 40 },
  );
  // Without a single signature the property would hold without having compared anything.
  expect(signatures).toBeGreaterThan(0);
});
