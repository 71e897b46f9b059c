/** Tests the staking page's lists: the status of VSP fees, the tickets' history, and their rewards. */
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { startApplication } from "#test/harness/application.ts";
import { givePassphrase, homeWithWallet, openWallet, vspHosts } from "#test/harness/wallet.ts";

it("a ticket whose fee failed is paid for again, and votes; lists and statistics tell it", async () => {
  const settings = { allowed_external_requests: [EXTERNALREQUEST_STAKEPOOL_LISTING] };
  // Without the staking warning, the page opens at the purchase form.
  const home = await homeWithWallet({ settings, wallet: { show_staking_warning: false } });
  const quelmont = await startApplication({ home });
  const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  onTestFinished(() => control.leave());
  const page = await openWallet(quelmont);
  const openTab = (name: string) => page.getByRole("tab", { name }).click();
  // Matches against the whole text of a row in the open tab, so one pattern can join a ticket's
  // state with the status of its fee.
  const rows = (text: RegExp) => page.getByRole("tabpanel").getByRole("link", { name: text });
  // Serves the purchase form and the dialog for failed tickets alike, whose fields differ in their
  // label. Both times it takes the VSP with a fee of 1 %.
  const chooseVsp = async (label: string) => {
    const chooser = page.getByRole("combobox", { name: label });
    await chooser.fill((await vspHosts(page))(1)!);
    await chooser.press("Enter");
  };

  await page.getByRole("link", { name: "Staking" }).first().click();
  await chooseVsp("VSP");
  await page.getByText("VSP Fee: 1 %").waitFor();
  // Must come before the purchase: the ticket is bought, but its fee is not paid, which the status
  // list then shows as an error.
  await control.refuseNext({ program: "vavidurid", call: "VspFee" }, "the VSP is closed");
  await page.getByRole("button", { name: "Purchase", exact: true }).press("Enter");
  await givePassphrase(page);

  await openTab("Ticket Status");
  await rows(/Unmined.*Error/).waitFor();
  await page.getByRole("button", { name: "Sync Failed VSP Tickets" }).press("Enter");
  await chooseVsp("VSP Select");
  await checkAccessibility(page);
  await givePassphrase(page);
  // Accepts both words, since the fee may already have moved from paid to confirmed when the row
  // is read.
  await rows(/Unmined.*(Paid|Confirmed)/).waitFor();
  await checkAccessibility(page);
  await control.mine();
  await rows(/Immature/).waitFor();
  // Together with the block before, 17 have been mined since the purchase, after which the ticket
  // is live.
  await control.mine(16);
  await rows(/Live/).waitFor();
  await control.mine(20);
  // A ticket that has voted leaves this list, so an empty list shows that the 20 blocks were
  // enough. It turns up in the history next.
  await page.getByText("No Tickets Found").waitFor();

  await openTab("Ticket History");
  await rows(/Voted.*1\.1\d/).waitFor();
  await checkAccessibility(page);
  const filter = page.getByRole("button", { name: "EyeFilterMenu" }).last();
  // the menu lies over the list
  await filter.click();
  await page.getByRole("button", { name: "All", exact: true }).click();
  // The menu is opened with the mouse the first time and with the keyboard the second, so both
  // ways are tried.
  await filter.press("Enter");
  await page.getByRole("button", { name: "missed" }).press("Enter");
  // The one ticket has voted, so filtering for missed ones must leave nothing.
  await page.getByText("No Tickets Found").waitFor();

  await openTab("Statistics");
  await page.getByText(/Total Reward:\s*1\.20000 TAV/).waitFor();
  await checkAccessibility(page);
  await page.getByRole("link", { name: "Heatmap" }).press("Enter");
  const days = page.getByRole("group", { name: "Ticket Activity" });
  // Focus alone has to bring up the tooltip, so that the days can be read without a mouse.
  await days.getByRole("button").last().focus();
  await page.getByRole("tooltip").getByText("One ticket voted").waitFor();
  // All blocks were mined during this test, so the ticket matured and voted on the same day, and
  // one tooltip tells both.
  expect(await page.getByRole("tooltip").innerText()).toContain("One ticket maturing");
});
