/** Tests the steps before the home screen for a restored wallet with tickets, on the local network with its VSPs. */
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { startApplication } from "#test/harness/application.ts";
import { homeWith, PASSPHRASE, restoreWallet, vspHosts } from "#test/harness/wallet.ts";

/**
 * 32 bytes of 0x5e in hexadecimal, 64 characters. The network's history and the restored wallet
 * must use the same seed, or the wallet would find no tickets.
 */
const SEED = "5e".repeat(32);

it("registers tickets without a VSP with one, and sends it the vote choices", async () => {
  const home = await homeWith({ allowed_external_requests: [EXTERNALREQUEST_STAKEPOOL_LISTING] });
  const quelmont = await startApplication({ home });
  const network = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  await network.change({ blockSeconds: 0 });
  // The history must exist before the wallet is restored, because the restored wallet finds its
  // tickets in it.
  await network.fill({ seed: SEED, transactions: 300, days: 5 });
  const vote = { agendaId: "maxtreasuryspend", choiceId: "yes" };
  // Replaces the daemon's next answer about vote choices, so that the wallet has a "yes" to send
  // to the VSP in the last step.
  await network.changeNext({ program: "vavidurid", call: "VoteChoices" }, { choices: [vote] });
  const page = await restoreWallet(quelmont, SEED);

  // The page and the dialog both have a "Continue" button: the first opens the dialog, and the
  // second, searched for within it, submits the passphrase.
  const giveIn = async (passphrase: string) => {
    await page.getByRole("button", { name: "Continue" }).click();
    await page.getByLabel("Private Passphrase").fill(passphrase);
    await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();
  };
  const failure = page.getByRole("alert");

  await page.getByText("Process Managed Tickets").waitFor();
  // After a wrong passphrase the step stays open, so the same step can be repeated with the right
  // one.
  await giveIn("wrong");
  await failure.getByText("Wrong private passphrase entered.").waitFor();
  await giveIn(PASSPHRASE);

  await page.getByText("Process Unmanaged Tickets").waitFor();
  // `vspHosts` gives a function that finds a host by its fee: here 1 for the VSP that works and 2
  // for the one that doesn't answer.
  const hostWithFee = await vspHosts(page);
  const [good, slow] = [hostWithFee(1), hostWithFee(2)];
  const choose = async (host: string) => {
    await page.getByRole("combobox").click();
    await page.getByRole("option", { name: host }).click();
  };
  await choose(slow);
  await page.getByText(`Timeout with vsp: https://${slow}`).waitFor();
  expect(await page.getByRole("button", { name: "Continue" }).isDisabled()).toBe(true);
  await choose(good);
  // The refusal applies to one call. The first attempt therefore shows the VSP's message, and the
  // same step succeeds when it is repeated below.
  await network.refuseNext({ program: "vavidurid", call: "ProcessUnmanagedTickets" }, "the VSP is closed");
  await giveIn(PASSPHRASE);
  await failure.getByText("the VSP is closed").waitFor();
  // simulates that the VSP had an older version when it received the last vote choices
  const used = [{ host: good, ballotdversion: "1.0.0", minVspVersion: "1.1.0" }];
  // The setting must be in place before this step is completed, as the next one reads it. The text
  // runs as code in the page, hence the list is inserted as JSON.
  await page.evaluate(`wallet.getWalletCfg(true, "old").set("used_vsps", ${JSON.stringify(used)})`);
  await giveIn(PASSPHRASE);

  await page.getByText("Resend Votes To Recently Updated VSPs").waitFor();
  const tickets = [...network.network.chain.vspTickets.values()];
  // The expected list is built from the same tickets, so one ticket at another host, or one
  // without a paid fee, is enough to fail the comparison.
  expect(tickets.map(({ host, feeStatus }) => [host, feeStatus])).toEqual(
    tickets.map(() => [`https://${good}`, "paid"]),
  );
  await page.getByText(`https://${good} (${tickets.length} unspent tickets)`).waitFor();
  await page.getByText("maxtreasuryspend:").waitFor();
  await giveIn(PASSPHRASE);
  await page.getByText(/^You have successfully updated your wallet vote choices/).waitFor();
  // Nothing is clicked after the success message: the home screen must open by itself.
  await page.getByRole("link", { name: "Overview" }).waitFor();
});
