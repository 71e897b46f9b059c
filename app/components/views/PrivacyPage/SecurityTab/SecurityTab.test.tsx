// @vitest-environment happy-dom
import { base64 } from "@scure/base";
import { cleanup, screen, waitFor, within } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import type { AddressValidation } from "#app/constants/records.ts";
import { MainNetParams } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { drawPage } from "#test/page/draw.tsx";
import { heldCalls, lockedAccounts, openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { SecurityTab } from "./index.ts";

// Vitest moves this call above the imports, so the components already get the fake bridge when
// they are loaded.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Without this, the fields of an earlier test would stay in the page and be found by the queries
// of the next.
afterEach(cleanup);

/**
 * A well-formed address for a 20-byte hash. It counts as the wallet's own only because
 * validation() below says so.
 */
const OWN = checkEncode(new Uint8Array(20), MainNetParams.PubKeyHashAddrID);
const STRANGER = MainNetParams.TreasuryAddress;
/**
 * The same 65 bytes that the fake bridge returns as hexadecimal "07" pairs. Finding this text
 * therefore also proves the conversion to base64.
 */
const SIGNATURE = base64.encode(new Uint8Array(65).fill(7));

/**
 * Each address but OWN is valid and foreign. The account 2, the internal branch and the index 7
 * return in the last test as "2", "1" and "7".
 */
const validation = (address: string) =>
  (address === OWN
    ? { isValid: true, isMine: true, accountNumber: 2, isInternal: true, index: 7 }
    : { isValid: true, isMine: false }) as AddressValidation;

/**
 * Draws the tab with a fake wallet that has one account. A test's answers are spread last, so they
 * replace the defaults, and its grpc state is merged over the balances instead of removing them.
 */
const open = (answers: Partial<WalletBridge> = {}, state: Parameters<typeof openFakeWallet>[1] = {}) => {
  const balances = [testAccount(2, "savings")];
  const bridge: Partial<WalletBridge> = {
    ...lockedAccounts(balances).answers,
    validateAddress: async (_service, address) => validation(address),
    getVaviduridGrpcKeyCert: () => new Uint8Array() as never,
    getMessageVerificationService: async () => "verification",
    ...answers,
  };
  return drawPage(<SecurityTab />, openFakeWallet(bridge, { ...state, grpc: { balances, ...state.grpc } }));
};

/**
 * Finds a field whose name is unique, as getByRole throws on several matches. "Address" occurs
 * twice, so the tests pick the first for the upper form and the last for the validation below it.
 */
const field = (name: string) => screen.getByRole<HTMLInputElement>("textbox", { name });

it("signs only with an own address", async () => {
  const signMessage = vi.fn(async () => ({ signature: "07".repeat(65) }));
  const { user } = open({ signMessage });
  // The toggle above the form has the same name, so the last match is the button that signs. It is
  // a function because the button is looked up again after each change.
  const button = () => screen.getAllByRole<HTMLButtonElement>("button", { name: "Sign Message" }).at(-1)!;
  const [address, message] = [screen.getAllByRole("textbox", { name: "Address" })[0]!, field("Message")];
  await user.type(message, "hello");
  await user.click(address);
  await user.paste(STRANGER);
  await screen.findByText("Please enter a valid address owned by you");
  expect(button().disabled).toBe(true);
  await user.clear(address);
  // Pasted with a blank on both sides, while the call below is expected with the bare address: the
  // field has to trim it.
  await user.paste(` ${OWN} `);
  await waitFor(() => expect(button().disabled).toBe(false));
  await user.click(button());
  await user.type(screen.getByLabelText("Private Passphrase"), "right{Enter}");
  expect(await screen.findByText(SIGNATURE)).toBeTruthy();
  expect(signMessage.mock.calls).toEqual([["wallet", OWN, "hello"]]);

  // both forms are reset
  await user.click(screen.getByRole("button", { name: "Verify Message" }));
  // Going to the other side and back mounts the form anew, with empty texts and without the
  // signature in the store.
  await user.click(screen.getByRole("button", { name: "Sign Message" }));
  expect(screen.queryByText(SIGNATURE)).toBeNull();
  expect(field("Message").value).toBe("");
});

/**
 * 20 and 64 hexadecimal digits; the ticket is in upper case, so that the check can't depend on
 * lower case.
 */
const [TOKEN, TICKET] = ["a3".repeat(10), "5B".repeat(32)];

// The first text has 20 + 64 + 1 = 85 hexadecimal digits, above the limit of 72 (7 + 64 + 1),
// whereas a ticket alone has 64. The third writes the "t" of the name as a JSON code, changes the
// case and adds a sentence, and must still be found. Words before the digits make the fifth
// harmless, and the last names no ticket.
it.each([
  { text: `${TOKEN}${TICKET}2`, isVote: true },
  { text: `{"timestamp":1,"tickethash":"${TICKET}","votechoices":{"a":"no"}}`, isVote: true },
  { text: `{ "\\u0074icketHash" : "${TICKET}" } this address is mine`, isVote: true },
  { text: TICKET, isVote: false },
  { text: `My ticket is ${TOKEN}${TICKET}2`, isVote: false },
  { text: `{"nonce":"${TICKET}"}`, isVote: false },
])("signs no text with which a stranger could vote: $text", async ({ text, isVote }) => {
  const { user } = open();
  await user.click(screen.getAllByRole("textbox", { name: "Address" })[0]!);
  await user.paste(OWN);
  await user.click(field("Message"));
  // A harmless text enables the button first. If it is disabled afterwards, the pasted text is the
  // reason and not an address that is still being validated.
  await user.paste("hello");
  const button = screen.getAllByRole<HTMLButtonElement>("button", { name: "Sign Message" }).at(-1)!;
  await waitFor(() => expect(button.disabled).toBe(false));
  await user.clear(field("Message"));
  await user.paste(text);
  expect(button.disabled).toBe(isVote);
  expect(screen.queryAllByText(/others could vote with your ticket/)).toHaveLength(isVote ? 1 : 0);
});

it("doesn't show a signature beside a text that was edited while it was signed", async () => {
  // heldCalls leaves each call open until the test answers it, which gives time to edit the text
  // in between.
  const { call, asked } = heldCalls<Parameters<WalletBridge["signMessage"]>, { signature: string }>();
  const { user } = open({ signMessage: call });
  const button = () => screen.getAllByRole<HTMLButtonElement>("button", { name: "Sign Message" }).at(-1)!;
  const sign = async () => {
    await waitFor(() => expect(button().disabled).toBe(false));
    // Counts the calls so far, so that the helper waits for its own call in the first and the
    // second round.
    const before = asked.length;
    await user.click(button());
    await user.type(screen.getByLabelText("Private Passphrase"), "right{Enter}");
    await waitFor(() => expect(asked).toHaveLength(before + 1));
  };
  await user.type(screen.getAllByRole("textbox", { name: "Address" })[0]!, OWN);
  await user.type(field("Message"), "hello");
  await sign();
  // The first signature is for "hello", but the field now has "hello!", so the answer that follows
  // must not be shown.
  await user.type(field("Message"), "!");
  asked[0]!.answer({ signature: "07".repeat(65) });
  // Waits for the enabled button, thus until the first answer has been handled; only then does the
  // missing signature below prove something.
  await sign();
  expect(screen.queryByText(SIGNATURE)).toBeNull();
  asked[1]!.answer({ signature: "07".repeat(65) });
  expect(await screen.findByText(SIGNATURE)).toBeTruthy();
});

it("shows a whole message where it is signed, and where its signature is valid, also what a stranger has hidden in it", async () => {
  const blanks = "\u00a0".repeat(200);
  const text = `This address is mine.${blanks}I hand over my account.${blanks}This address is mine.`;
  // Each run of 200 no-break spaces is expected as one visible code with an ellipsis, which keeps
  // the sentence in the middle in view.
  const shown = text.replaceAll(blanks, "\\u{a0}…");
  const { user } = open({ verifyMessage: async () => ({ valid: true }) });
  await user.type(screen.getAllByRole("textbox", { name: "Address" })[0]!, OWN);
  await user.click(field("Message"));
  await user.paste(text);
  const button = (name: string) => screen.getAllByRole<HTMLButtonElement>("button", { name }).at(-1)!;
  await waitFor(() => expect(button("Sign Message").disabled).toBe(false));
  await user.click(button("Sign Message"));
  expect(within(screen.getByRole("dialog")).getByText(shown)).toBeTruthy();
  await user.click(button("Cancel"));

  await user.click(button("Verify Message"));
  await user.type(screen.getAllByRole("textbox", { name: "Address" })[0]!, STRANGER);
  await user.type(field("Signature"), SIGNATURE);
  await user.click(field("Message"));
  await user.paste(text);
  // The message is not repeated before there is a valid signature, only after the click below.
  expect(screen.queryByText(shown)).toBeNull();
  await user.click(button("Verify Message"));
  expect(await screen.findByText(shown)).toBeTruthy();
});

it("a watching-only wallet can't sign, and shows why", async () => {
  const { user, store } = open({}, { walletLoader: { isWatchingOnly: true } });
  expect(field("Message").disabled).toBe(true);
  // A disabled input gets no click, so the test clicks the element around it, where the warning is
  // triggered.
  await user.click(field("Message").closest("span")!);
  expect(store.getState().snackbar.messages).toMatchObject([{ message: { id: "watchOnly.warn" } }]);
});

it("shows no error for an address that could not be validated", async () => {
  // A failed call says nothing about the address, so the user is asked to try again instead of
  // being told that it is wrong.
  const { user } = open({ validateAddress: async () => Promise.reject(new Error("14 UNAVAILABLE: no connection")) });
  await user.type(screen.getAllByRole("textbox", { name: "Address" })[0]!, OWN);
  expect(await screen.findByText("Error: Address validation failed, please try again")).toBeTruthy();
});

it("rejects a text as a whole that would block the page", async () => {
  const { user } = open();
  await user.click(field("Message"));
  // 5 × 100,000 = 500,000 characters, above the field's limit of 100,000. Nothing of it may
  // arrive, and the next short paste has to remove the error.
  await user.paste("long ".repeat(100_000));
  expect(screen.getByText("This text is too long")).toBeTruthy();
  expect(field("Message").value).toBe("");
  await user.paste("short");
  expect(screen.queryByText("This text is too long")).toBeNull();
  expect(field("Message").value).toBe("short");
});

it("shows the result of a verification only beside the verified texts", async () => {
  const { call, asked } = heldCalls<Parameters<WalletBridge["verifyMessage"]>, { valid: boolean }>();
  const { user } = open({ verifyMessage: call });
  await user.click(screen.getByRole("button", { name: "Verify Message" }));
  const verify = () => screen.getAllByRole("button", { name: "Verify Message" }).at(-1)!;
  await user.type(screen.getAllByRole("textbox", { name: "Address" })[0]!, STRANGER);
  await user.type(field("Signature"), SIGNATURE);
  await user.type(field("Message"), "hello");
  await user.click(verify());
  await waitFor(() => expect(asked).toHaveLength(1));
  // The first argument is the service, which doesn't matter here.
  expect(asked[0]!.args.slice(1)).toEqual([STRANGER, "hello", SIGNATURE]);

  await user.type(field("Message"), "!");
  asked[0]!.answer({ valid: true });
  // Waits until the answer has been handled; otherwise the result could be missing merely because
  // it hadn't arrived.
  await waitFor(() => expect(verify().getAttribute("aria-busy")).toBeNull());
  expect(screen.queryByText(/(Valid|Invalid) Signature/)).toBeNull();
  // With "hello" restored, the result appears without another call: it is kept with the texts it
  // belongs to and hidden while they differ.
  await user.type(field("Message"), "{Backspace}");
  expect(screen.getByText("Valid Signature")).toBeTruthy();

  await user.type(field("Message"), "!");
  await user.click(verify());
  await waitFor(() => expect(asked).toHaveLength(2));
  asked[1]!.answer({ valid: false });
  expect(await screen.findByText("Invalid Signature")).toBeTruthy();
});

it("shows the account of an address, but not after the address was edited", async () => {
  const { call, asked } = heldCalls<[service: string, address: string], AddressValidation>();
  const { user } = open({ validateAddress: call });
  const address = screen.getAllByRole("textbox", { name: "Address" }).at(-1)!;
  await user.type(address, "nonsense");
  expect(await screen.findByText("Invalid address")).toBeTruthy();
  // Nonsense is recognized without asking the wallet.
  expect(asked).toHaveLength(0);

  await user.clear(address);
  await user.paste(STRANGER);
  await user.clear(address);
  await user.paste(OWN);
  await waitFor(() => expect(asked).toHaveLength(2));
  // Answers the second question before the first, so that the late answer for the foreign address
  // arrives when another one is in the field.
  asked[1]!.answer(validation(OWN));
  expect(await screen.findByText("Owned address")).toBeTruthy();
  expect(screen.getAllByRole("definition").map(({ textContent }) => textContent)).toEqual(["2", "1", "7"]);
  asked[0]!.answer(validation(STRANGER));
  await Promise.resolve();
  expect(screen.queryByText("Address Valid, Not Owned")).toBeNull();
});
