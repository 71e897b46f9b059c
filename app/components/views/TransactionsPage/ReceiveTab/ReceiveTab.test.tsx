// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { ATOMS, TAV } from "#app/constants/quelmont.ts";
import { putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { heldCalls, testAccount } from "#test/page/fakeWallet.ts";
import { testState } from "#test/page/testState.ts";
import { ReceiveTab } from "./ReceiveTab.tsx";

// The tab reaches the wallet through the bridge module, so the fake one from the test folder takes
// its place here, and draw fills it for each test through putBridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

afterEach(cleanup);

const next = (address: string) => ({ address, publicKey: "" });

/**
 * Draws the tab with account 0 on the address "first". The returned asked lists the held wallet
 * calls in order, so a test decides when each one is answered or refused.
 */
const draw = (currencyDisplay: typeof ATOMS | typeof TAV = TAV) => {
  const { call: getNextAddress, asked } = heldCalls<[string, number], ReturnType<typeof next>>();
  // The fake QR code is the encoded text itself, which lets a test read the payment request from
  // the image's source.
  putBridge({ wallet: { getNextAddress, genQRCodeSVG: (text) => text } });
  const { currentSettings } = testState().settings;
  const drawn = drawPage(<ReceiveTab />, {
    state: {
      grpc: { walletService: "wallet", balances: [testAccount(0, "default"), testAccount(1, "savings")] },
      control: { getNextAddressResponse: { ...next("first"), accountNumber: 0 } },
      settings: { currentSettings: { ...currentSettings, currencyDisplay } },
    },
  });
  return { ...drawn, asked };
};

// One TAV is 100000000 atoms, so 150000000 atoms become 1.5 and a single atom 0.00000001. Rows
// with an error expect a request without an amount.
it.each([
  { unit: TAV, typed: "1.5", request: "tavrel:first?amount=1.5" },
  { unit: ATOMS, typed: "150000000", request: "tavrel:first?amount=1.5" },
  { unit: ATOMS, typed: "1", request: "tavrel:first?amount=0.00000001" },
  { unit: TAV, typed: "0", request: "tavrel:first", error: "Please enter a valid amount (> 0)" },
  { unit: TAV, typed: "1{Backspace}", request: "tavrel:first", error: "Please enter a valid amount" },
] as const)("asks for $typed $unit as $request", async ({ unit, typed, request, ...said }) => {
  const { user } = draw(unit);
  await user.type(screen.getByLabelText("Requested Amount"), typed);
  // Rows without an error expect undefined, which is what the optional chaining yields when no
  // message is found.
  expect(screen.queryByText(/^Please enter/)?.textContent).toBe("error" in said ? said.error : undefined);
  await user.click(screen.getByRole("button", { name: "QR code" }));
  expect(screen.getByRole<HTMLImageElement>("img").src).toContain(encodeURIComponent(request));
});

it("shows another address only when one was requested and has arrived", async () => {
  const { user, store, asked } = draw();
  const generate = screen.getByRole("button", { name: "Generate new address" });
  // simulates a payment to the address
  act(() => {
    store.dispatch({
      type: "GETNEXTADDRESS_SUCCESS",
      getNextAddressResponse: { ...next("unasked"), accountNumber: 0 },
    });
  });
  expect(screen.getByText("first")).toBeTruthy();

  // While the call is pending there is no notice. A refusal shows its message and keeps "first",
  // although the store was already given "unasked".
  await user.click(generate);
  expect(screen.queryByText("+ New Address Generated")).toBeNull();
  await act(async () => asked[0]!.refuse(new Error("the wallet is busy")));
  expect(screen.getByRole("alert").textContent).toBe("the wallet is busy");
  expect([screen.queryByText("+ New Address Generated"), screen.getByText("first")]).toEqual([null, expect.anything()]);

  // The second click is the second held call; its success also removes the earlier alert.
  await user.click(generate);
  await act(async () => asked[1]!.answer(next("second")));
  expect([screen.queryByRole("alert"), screen.getByText("+ New Address Generated")]).toEqual([null, expect.anything()]);
  expect(screen.getByText("second")).toBeTruthy();

  // Choosing an account requests an address at once, without the button; the second argument of
  // the call is the account number.
  await user.click(screen.getByLabelText("This address is for"));
  await user.click(screen.getByRole("option", { name: /savings/ }));
  await act(async () => asked[2]!.answer(next("of the savings")));
  expect([asked[2]!.args[1], screen.getByText("of the savings")]).toEqual([1, expect.anything()]);
});
