/** Buys tickets on the staking page, on the local network with its VSPs. */
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import type { WalletConfig } from "#app/constants/config.ts";
import { EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { startApplication } from "#test/harness/application.ts";
import { givePassphrase, homeWithWallet, openWallet, vspHosts } from "#test/harness/wallet.ts";

const openStaking = async (wallet: Partial<WalletConfig>) => {
  // Allows the request for the list of VSPs, from which the tests take their hosts.
  const settings = { allowed_external_requests: [EXTERNALREQUEST_STAKEPOOL_LISTING] };
  const quelmont = await startApplication({ home: await homeWithWallet({ settings, wallet }) });
  const control = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => control.leave());
  const page = await openWallet(quelmont);
  await page.getByRole("link", { name: "Staking" }).first().click();
  return { quelmont, control, page };
};

it("tickets bought on the page vote, and one whose fee is unpaid keeps the application open", async () => {
  const { quelmont, control, page } = await openStaking({});
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await checkAccessibility(page);
  // The warnings appear because this test leaves `show_staking_warning` unset; the auto-buyer's
  // test turns them off.
  await button("Next").click();
  await button("Next").click();
  await button("I understand and accept the risks").click();

  // `vspHosts` resolves to a function from a fee to a host, which `map` calls for these four fees.
  // The fee is thus what tells the VSPs apart.
  const [good, slow, keyless, outdated] = [1, 2, 3, 0.5].map(await vspHosts(page));
  const chooser = page.getByRole("combobox", { name: "VSP" });
  await chooser.press("ArrowDown");
  await checkAccessibility(page);
  // The outdated VSP is still listed, but it can't be chosen.
  expect(await page.getByRole("option", { name: outdated }).getAttribute("aria-disabled")).toBe("true");
  await page.getByRole("option", { name: slow }).click();
  await page.getByText(`Timeout with vsp: https://${slow}`).waitFor();
  await chooser.fill(keyless!);
  await chooser.press("Enter");
  await page.getByText(keyless!, { exact: true }).waitFor();
  // A VSP can also be typed in. This one is accepted as text, but buying remains impossible until
  // a usable one replaces it.
  expect(await button("Purchase").isDisabled()).toBe(true);
  // Typed as a full address with a slash at the end, which must lead to the same VSP as its bare
  // host name. The fee of 1 % confirms it.
  await chooser.fill(`https://${good}/`);
  await chooser.press("Enter");
  await page.getByText("VSP Fee: 1 %").waitFor();

  // Raises the number of tickets from 1 to 2, which the message after the purchase confirms.
  await page.getByRole("textbox", { name: "Amount" }).press("ArrowUp");
  await checkAccessibility(page);
  // One request is refused, so one of the two tickets is left with its fee unpaid. Both are bought
  // nevertheless.
  await control.refuseNext({ program: "vavidurid", call: "VspFee" }, "the VSP is closed");
  await button("Purchase").press("Enter");
  await givePassphrase(page);
  await page.getByText("You bought 2 tickets").waitFor();
  await control.mine();
  await page.getByRole("button", { name: /Total Voted/ }).press("Enter");
  await page.getByText("Immature Tickets:2").waitFor();

  // The unpaid fee turns closing into a warning. "Cancel" keeps the application open, so that the
  // tickets can go on to vote.
  await quelmont.closeWindow();
  await page.getByText("VSP Tickets Fee Error").waitFor();
  await button("Cancel").click();

  // Enough blocks for the tickets to mature and vote: in ticketLists.test.ts, 37 blocks after the
  // purchase suffice.
  await control.mine(40);
  await page.getByRole("link", { name: "View →" }).waitFor();
});

it("the auto-buyer buys until only the balance to maintain is left", async () => {
  const { control, page } = await openStaking({
    show_staking_warning: false,
    autobuyer_settings: { balanceToMaintain: 440 * UNIT_DIVISOR, account: "default", maxFeePercentage: 1 },
  });
  await page.getByRole("button", { name: "Ticket Autobuyer Settings" }).press("Enter");
  await page.getByText("Maximum Fee").waitFor();
  await checkAccessibility(page);
  // Cancelling must leave the stored settings alone: the next dialog still names a balance of 440.
  await page.getByRole("button", { name: "Cancel" }).press("Enter");
  await page.getByRole("switch", { name: "Turn on auto buyer" }).press("Enter");
  await page.getByText("Balance To Maintain: 440.00000 TAV").waitFor();
  await checkAccessibility(page);
  await givePassphrase(page);
  await page.getByText("Ticket Buyer successfully started.").waitFor();
  // The switch changes its name when the buyer starts. `and` demands that the element in focus is
  // that same switch, so keyboard users keep their place after the dialog.
  await page
    .locator(":focus")
    .and(page.getByRole("switch", { name: "Turn off auto buyer" }))
    .waitFor();
  const bought = () => control.network.chain.vspTickets.size;
  // each costs 23.5 TAV, and the wallet has 500
  await expect.poll(bought).toBe(1);
  // The second purchase needs a new block. After it, about 500 − 2 × 23.5 = 453 TAV are left,
  // still above the 440 to maintain.
  await control.mine();
  await expect.poll(bought).toBe(2);
  // Two more blocks give the buyer the chance of a third purchase. It must not take it, since 453
  // − 23.5 = 429.5 would be below 440.
  await control.mine(2);
  await page.getByRole("switch", { name: "Turn off auto buyer" }).press("Enter");
  await page.getByText("Ticket Buyer successfully stopped.").waitFor();
  expect(bought()).toBe(2);
});
