/** The auto-buyer with a simulated daemon, which pays the VSPs after each purchase. */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, launch, PASSPHRASE } from "#test/page/launch.ts";
import { setAccountsPass } from "../accounts/accountPassphrases.ts";
import { startTicketBuyerAttempt, ticketBuyerCancel } from "./ticketBuyer.ts";

// Takes effect before the imports, so the actions talk to the simulated bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let home: Home;
beforeEach(async () => {
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome();
});
afterEach(() => home.remove());

it("lets a slow VSP be paid after the auto-buyer was stopped", async () => {
  const page = launch(home);
  await page.create("buyer");
  await page.openWallet();
  const { dispatch } = page.store;
  await dispatch(setAccountsPass(PASSPHRASE));
  const { network } = home.control;
  const fees = () => [...network.chain.vspTickets.values()].map(({ feeStatus }) => feeStatus);

  // Has to be set before the purchase, so that the stop falls while this fee is still being paid.
  await home.control.delayNext({ program: "vavidurid", call: "VspFee" }, 1000);
  // The account number is passed on only for an encrypted account, hence the passphrase set above.
  const account = { value: 0, name: "default", spendable: 0, encrypted: true };
  const vsp = { host: "vsp.example.org", pubkey: "key" };
  await dispatch(startTicketBuyerAttempt(PASSPHRASE, account, 450 * UNIT_DIVISOR, vsp));
  // Stopping before a fee has started would leave nothing to test.
  await eventually(() => expect(fees()).toContain("started"));
  await dispatch(ticketBuyerCancel());
  await eventually(() => expect(fees()).not.toContain("started"));
  // The set merges equal statuses, so this holds for one ticket or many, but not for none: at
  // least one must have been bought.
  expect(new Set(fees())).toEqual(new Set(["paid"]));
});
