// @vitest-environment happy-dom
import { act, cleanup, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { type ReactNode, useState } from "react";
import { IntlProvider } from "react-intl";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ThemeProvider } from "#app/du-do/index.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import * as selectors from "#app/selectors/index.ts";
import type { Store } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { sampleAccounts, sampleStore } from "#test/gallery/sampleWallet.ts";
import { AccountsSelect, type AccountsSelectProps, DetailedAccountsSelect, ReceiveAccountsSelect } from "./index.ts";

/**
 * The factory of the mocked module can run before this module's body, so the function it uses must
 * be hoisted too.
 */
const getNextAddress = vi.hoisted(() => vi.fn());
vi.mock("#app/bridge.ts", () => ({ wallet: { getNextAddress } }));

beforeEach(() => {
  // The address contains the account number, so answers for different accounts differ.
  getNextAddress.mockImplementation(async (_, account: number) => ({ address: `address of ${account}` }));
});
afterEach(() => {
  cleanup();
  // Also drops an unused one-time answer, which would otherwise leak into the next test; the
  // default answer is set again before each test.
  getNextAddress.mockReset();
});

const draw = (element: ReactNode, store = sampleStore()) =>
  render(element, {
    // Passed as a wrapper, so that a rerender keeps the same providers around the new element.
    wrapper: ({ children }) => (
      <ThemeProvider themes={{ light: {} }} defaultThemeName="light">
        <StoreProvider store={store}>
          <IntlProvider locale="en">{children}</IntlProvider>
        </StoreProvider>
      </ThemeProvider>
    ),
  });

/**
 * Gives undefined if the account isn't visible, so callers assert that it exists.
 */
const optionOf = (store: Store, number: number) =>
  selectors.visibleAccounts(store.getState()).find(({ value }) => value === number);

/**
 * Opens the menu and keeps the leading letters of each option, which cuts off the balance after
 * the name.
 */
const offered = async () => {
  await userEvent.click(screen.getByRole("combobox"));
  return screen.getAllByRole("option").map((option) => option.textContent?.match(/^[a-zA-Z]+/)?.[0]);
};

// The filter lists the accounts to leave out: without 0, 2 and 3, just "mixed" remains. The
// unmixed account, which has nothing to spend here, is offered in the first case but not in the
// second or third.
it.each([
  { mixedAccount: 1, props: {}, names: ["default", "mixed", "unmixed", "Savings"] },
  { mixedAccount: undefined, props: {}, names: ["default", "mixed", "Savings"] },
  { mixedAccount: 1, props: { accountsType: "spending" }, names: ["default", "mixed", "Savings"] },
  { mixedAccount: 1, props: { filterAccounts: [0, 2, 3] }, names: ["mixed"] },
] as const)("offers $names with the mixed account $mixedAccount and $props", async ({ mixedAccount, props, names }) => {
  const balances = sampleAccounts.map((one) => (one.accountNumber === 2 ? { ...one, spendable: 0 } : one));
  draw(<AccountsSelect {...props} />, sampleStore({ grpc: { balances }, walletLoader: { mixedAccount } }));
  expect(await offered()).toEqual(names);
});

/**
 * Plays a caller that stores the chosen account and passes it back, so a selection made by the
 * component itself takes effect as well.
 */
const Kept = ({
  report,
  first,
  ...props
}: AccountsSelectProps & { report: (name: string) => void; first: AccountOption }) => {
  const [account, setAccount] = useState(first);
  return (
    <AccountsSelect
      {...props}
      account={account}
      onChange={(option) => {
        report(option.name);
        setAccount(option);
      }}
    />
  );
};

it("selects the first account when the chosen one is no longer available", () => {
  const store = sampleStore();
  const report = vi.fn();
  const kept = (filterAccounts: number[]) => (
    <Kept first={optionOf(store, 2)!} report={report} filterAccounts={filterAccounts} />
  );
  const { rerender } = draw(kept([]), store);
  // Leaving out account 0 doesn't touch the chosen account 2, so nothing may be reported.
  rerender(kept([0]));
  expect([report.mock.calls, screen.getByText("unmixed")]).toEqual([[], expect.anything()]);
  // Now the chosen account is left out too, and the first one remaining is account 1, "mixed".
  rerender(kept([0, 2]));
  expect([report.mock.calls, screen.getByText("mixed")]).toEqual([[["mixed"]], expect.anything()]);
});

it("shows the newest balance of the chosen account without calling the change handler", () => {
  const store = sampleStore();
  const report = vi.fn();
  draw(<Kept first={optionOf(store, 0)!} report={report} />, store);
  // At 100,000,000 atoms per coin, 7,700,000,000 atoms are shown as 77.00.
  const balances = sampleAccounts.map((one) => ({ ...one, spendable: 7_700_000_000 }));
  act(() => void store.dispatch({ type: "GETBALANCE_SUCCESS", balances }));
  expect([screen.getByText("77.00"), report.mock.calls]).toEqual([expect.anything(), []]);
});

it.each([
  { number: 1, kind: "mixed" },
  { number: 2, kind: "unmixed" },
  { number: 2 ** 31 - 1, kind: "imported" },
])("marks the $kind account", ({ number, kind }) => {
  // The data comes from account 0 and just the number and name are replaced, so the number alone
  // must decide the mark.
  const account = { ...optionOf(sampleStore(), 0)!, value: number, name: "An account" };
  draw(<DetailedAccountsSelect account={account} filterAccounts={[number]} />);
  // The kind must follow the start, a space or an underscore; otherwise "mixed" would also match
  // inside "unmixed".
  expect(screen.getByText("An account").className).toMatch(new RegExp(`(^|[ _])${kind}`));
});

it("requests an address once per chosen account, and shows the account to which the answer belongs", async () => {
  const store = sampleStore();
  const onChange = vi.fn();
  const { rerender } = draw(<ReceiveAccountsSelect account={2} onChange={onChange} />, store);
  expect(await screen.findByText("unmixed")).toBeTruthy();
  // Drawing the same account again must not request a second address; the call list at the end
  // would show it.
  rerender(<ReceiveAccountsSelect account={2} onChange={onChange} />);

  // Keeps the resolver outside the promise, so the test decides when the answer arrives and can
  // look at the field before that.
  let answer = (_: object) => {};
  const later = new Promise<object>((resolve) => {
    answer = resolve;
  });
  getNextAddress.mockReturnValueOnce(later);
  await userEvent.click(screen.getByRole("combobox"));
  await userEvent.click(screen.getByRole("option", { name: /default/ }));
  // Until the address is there, the newly chosen account must not be shown, or it would stand next
  // to the address of the previous one.
  expect(screen.queryByText("default")).toBeNull();
  await act(async () => answer({ address: "the new one" }));
  expect(screen.getByText("default")).toBeTruthy();
  expect(selectors.nextAddress(store.getState())).toBe("the new one");
  expect(getNextAddress.mock.calls).toEqual([
    ["gallery", 2],
    ["gallery", 0],
  ]);
  // The account given by the caller is not reported back; just the user's choice is.
  expect(onChange).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ value: 0 }));
});
