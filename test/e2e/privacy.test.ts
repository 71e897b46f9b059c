/** Uses the mixer and the Security Center on the local network. */
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { startApplication } from "#test/harness/application.ts";
import { givePassphrase, homeWith, openNewWallet, openTab } from "#test/harness/wallet.ts";

it("mixes the coins in the unmixed account until the rest is too small", async () => {
  const quelmont = await startApplication({ home: await homeWith() });
  const page = await openNewWallet(quelmont);
  const control = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => control.leave());
  // With `blockSeconds` at 0, no block comes by itself. A payment therefore stays unmined until
  // `control.mine()`, and the counts that `unmined` returns can be compared exactly.
  await control.change({ blockSeconds: 0 });
  await control.mine();
  const button = (name: string) => page.getByRole("button", { name });
  const unmined = () => control.network.chain.unmined.size;

  await openTab(page, "Privacy and Security", "Privacy");
  await checkAccessibility(page);
  // These losses must be set up before the click below, which causes the calls. `NextAccount` is
  // listed twice, so two of its answers are lost and one of `SetAccountPassphrase`; creating the
  // accounts has to succeed all the same.
  for (const call of ["NextAccount", "SetAccountPassphrase", "NextAccount"]) {
    await control.loseNextAnswer({ program: "vavidurid", call });
  }
  await button("Create default Accounts").click();
  await givePassphrase(page);
  await page.getByText("Insufficient unmixed account balance").waitFor();
  await checkAccessibility(page);
  // `isDisabled()` doesn't retry as `waitFor` does, so the check comes after the text about the
  // balance has appeared.
  expect(await button("Start Mixer").isDisabled()).toBe(true);

  // enough for one mix of the smallest denomination
  await page.getByLabel("Amount:").fill("0.003");
  await button("Send to Self").click();
  await givePassphrase(page);
  await quelmont.answerConfirmation("Accept");
  // The block must be mined after the payment has reached the network. A block mined too early
  // would leave it out, and the mixer's button would stay disabled.
  await expect.poll(unmined).toBe(1);
  await control.mine();
  await expect.poll(() => button("Start Mixer").isEnabled()).toBe(true);
  await button("Start Mixer").click();
  await givePassphrase(page);
  await page.getByText("Mixer is running").waitFor();
  // Closing the window while the mixer runs brings up a warning instead of ending the application.
  // "Cancel" keeps both going, which the checks of the log and the balance below depend on.
  await quelmont.closeWindow();
  await page.getByText("Account mixer is currently running.").waitFor();
  await button("Cancel").click();

  // The label and its amount are separate elements, so the locator climbs from the label to the
  // parent, whose text contains both.
  const mixed = page.getByText("Mixed Balance", { exact: true }).locator("..");
  // Of the 0.003 sent to the unmixed account, one output of 0.00262144 is mixed. What is left, at
  // most 0.00037856, is too little for a second one.
  await expect.poll(() => mixed.innerText()).toContain("0.00262144");
  await expect.poll(() => page.getByRole("textbox", { name: "Log" }).inputValue()).toContain("Completed");
  // A completed mix doesn't stop the mixer at once: it still runs here and stops after the next
  // block. This check must therefore stay ahead of `control.mine()`.
  expect(await page.getByText("Mixer is running").count()).toBe(1);
  await control.mine();
  await page.getByText("Mixer is not running").waitFor();

  await openTab(page, "On-chain Transactions", "History");
  await page.getByRole("img", { name: "Mix" }).waitFor();

  // only mixed coins can be spent until the user has confirmed the risks
  const accounts = async () => {
    await openTab(page, "On-chain Transactions", "Send");
    await page.getByRole("combobox").press("ArrowDown");
    const names = await page.getByRole("option").allInnerTexts();
    await page.getByRole("combobox").press("Escape");
    // An option's text can have several lines, of which the first is the account's name. Escape
    // has closed the list by then, so the helper can be called again.
    return names.map((name) => name.split("\n")[0]);
  };
  // `toEqual` also fails if there is a further account in the list. After the risks are confirmed,
  // `toContain` is enough, because other accounts may be listed beside "default".
  expect(await accounts()).toEqual(["mixed"]);
  await openTab(page, "Privacy and Security", "Privacy");
  await page.getByLabel("Allow sending from unmixed accounts").click();
  await page.getByRole("textbox", { name: "Please type" }).fill("I understand the risks");
  await button("Enable sending from unmixed accounts").click();
  expect(await accounts()).toContain("default");
});

it("a message signed in one wallet is verified in another, but not with a changed letter", async () => {
  const quelmont = await startApplication({ home: await homeWith() });
  let page = await openNewWallet(quelmont);
  const text = (name: string) => page.getByRole("textbox", { name });
  // `page` is read at the time of the call, so after the reassignment below both helpers work on
  // the second wallet. `last()` picks the later button in the document where several match the
  // name.
  const press = (name: string) => page.getByRole("button", { name }).last().click();

  await openTab(page, "On-chain Transactions", "Receive");
  const address = await page.getByText(/^Ts\w+$/).innerText();
  await openTab(page, "Privacy and Security", "Security Center");
  await text("Address").first().fill(address);
  await text("Message").fill("The car is yours.");
  await press("Sign Message");
  await givePassphrase(page);
  // The signature and the address are kept in variables, because the wallet that made them is
  // closed before they are verified.
  const signature = await page.locator("#signature").innerText();
  await checkAccessibility(page);

  await page.getByRole("link", { name: "settings" }).click();
  await press("Close Wallet");
  await press("Confirm");
  page = await openNewWallet(quelmont, "other");
  await openTab(page, "Privacy and Security", "Security Center");
  // "Verify Message" is pressed twice: here to get to the form, and again, once the fields are
  // filled, to run the check.
  await press("Verify Message");
  await text("Address").first().fill(address);
  await text("Signature").fill(signature);
  await text("Message").fill("The car is yours.");
  await press("Verify Message");
  await page.getByText("Valid Signature", { exact: true }).waitFor();
  await checkAccessibility(page);
  await text("Message").fill("The cat is yours.");
  // Editing the message must already remove the old verdict. The count is taken before the button
  // is pressed again, as afterwards a new verdict would hide whether the old one had gone.
  expect(await page.getByText("Valid Signature", { exact: true }).count()).toBe(0);
  await press("Verify Message");
  await page.getByText("Invalid Signature").waitFor();
});
