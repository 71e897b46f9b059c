/*
 * Checks which receiving address is on display when answers arrive late or out of order, and when
 * a payment uses up the displayed one. The daemon's answers are held back, so a test decides when
 * each request is answered, by its position in the order of asking. The store is then read as one
 * short string.
 */
import { expect, it, vi } from "vitest";
import type { NextAddress } from "#app/constants/records.ts";
import { heldCalls, openFakeWallet } from "#test/page/fakeWallet.ts";
import { getNewAccountAddresses, getNextAddressAttempt } from "./addresses.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const openWallet = () => {
  const { call, asked } = heldCalls<unknown[], NextAddress>();
  const { store } = openFakeWallet({ getNextAddress: call });
  // Waits for a timer after answering, so that the promise callbacks have updated the store before
  // the test reads it.
  const answer = async (i: number, address: string) => {
    asked[i]!.answer({ address, publicKey: "" });
    await new Promise((resolve) => setTimeout(resolve));
  };
  // Gives the account number and the address, with " …" while a request of the user is pending,
  // such as "1 second …".
  const shown = () => {
    const { getNextAddressResponse: response, getNextAddressRequestAttempt } = store.getState().control;
    return `${response?.accountNumber} ${response?.address}${getNextAddressRequestAttempt ? " …" : ""}`;
  };
  return { store, asked, answer, shown };
};

it("shows the address of the account that was chosen last, in whatever order the daemon answers", async () => {
  const { store, answer, shown } = openWallet();
  const all = [1, 2].map((account) => store.dispatch(getNextAddressAttempt(account)));
  await answer(1, "of 2");
  // The answer for account 1 comes after account 2 was chosen, so it is not displayed, yet its
  // caller still receives it.
  await answer(0, "of 1");
  expect(shown()).toBe("2 of 2");
  await expect(Promise.all(all)).resolves.toMatchObject([{ accountNumber: 1 }, { accountNumber: 2 }]);
});

it("replaces the displayed address once it received a payment, and keeps the account", async () => {
  const { store, asked, answer, shown } = openWallet();
  const paid = (address: string) => store.dispatch(getNewAccountAddresses([{ creditAddresses: [address] }]));
  paid("before any is shown");
  void store.dispatch(getNextAddressAttempt(1));
  await answer(0, "first");
  paid("of another account");
  // Neither payment matched a displayed address, so the only request is the user's own.
  expect(asked).toHaveLength(1);

  paid("first");
  await answer(1, "second");
  expect(shown()).toBe("1 second");

  // Request 2 renews the address of account 1, and request 3 is the user's choice of account 2.
  // While that choice is pending the renewal is dropped, so "third" never appears.
  paid("second");
  void store.dispatch(getNextAddressAttempt(2));
  await answer(2, "third");
  expect(shown()).toBe("1 second …");
  await answer(3, "of 2");
  expect(shown()).toBe("2 of 2");
});
