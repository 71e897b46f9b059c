/** Tests the pages that explain why a wallet can't be used, each with a real cause, and the way back. */
import { existsSync } from "node:fs";
import { mkdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { dataDirectoryOf, startApplication } from "#test/harness/application.ts";
import { homeWith, homeWithWallet, openWallet } from "#test/harness/wallet.ts";

// Each case replaces one answer of the daemon. The flag hasMenu tells whether the error page still
// has the link to the settings or just its own button for closing the wallet.
it.each([
  {
    cause: "a wallet daemon of another version",
    call: "Version",
    answer: { versionString: "9.0.0", major: 9 },
    hasMenu: false,
    says: /running wallet \(9\.0\.0\) is not compatible with Quelmont \(required version 10\.0\.0\)/,
  },
  {
    cause: "a wallet on another network",
    call: "Network",
    answer: { activeNetwork: 1 },
    hasMenu: true,
    says: "Invalid network detected Please verify that your tavd is configured correctly and restart.",
  },
])(
  "$cause opens a page that explains it, and leads back to the list of wallets",
  async ({ call, answer, says, hasMenu }) => {
    const home = await homeWithWallet();
    const network = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
    const quelmont = await startApplication({ home });
    const page = await openWallet(quelmont);
    const closeWallet = async () => {
      await page.getByRole("link", { name: "settings" }).click();
      await page.getByRole("button", { name: "Close Wallet" }).click();
      await page.getByRole("button", { name: "Confirm" }).click();
    };
    // The wallet is opened normally once and closed again, so that the changed answer meets a
    // wallet that is known to work.
    await closeWallet();
    // The change applies to the next such call only. That is why the same wallet opens without
    // trouble further down, with nothing to undo.
    await network.changeNext({ program: "vavidurid", call }, answer);
    await page.getByRole("button", { name: /^mine/ }).click();
    await page.getByText(says).waitFor();
    // Both ways must end at the list of wallets, where the button for "mine" is found again.
    if (hasMenu) await closeWallet();
    else await page.getByRole("button", { name: "Close Wallet" }).click();
    await page.getByRole("button", { name: /^mine/ }).click();
    await page.getByRole("button", { name: "Open Wallet" }).click();
    await page.getByRole("button", { name: "Ask me later" }).click();
    await page.getByRole("link", { name: "settings" }).waitFor();
    network.leave();
  },
);

it("shows that the wallet daemon was killed, and lets the wallet be closed and reopened", async () => {
  const home = await homeWithWallet({ settings: { daemon_start_advanced: true } });
  const quelmont = await startApplication({ home });
  // in advanced mode, which the user leaves here, no exit is shown
  await (await quelmont.walletPage()).evaluate("wallet.getGlobalCfg().set('daemon_start_advanced', false)");
  const page = await openWallet(quelmont);
  const log = await readFile(join(dataDirectoryOf(home), "quelmont.log"), "utf8");
  // Takes the process number from the log: "vavidurid started with pid:123" gives 123. If the line
  // is missing, the number is NaN and process.kill throws, so the test fails here instead of
  // waiting for a message.
  process.kill(Number(/vavidurid started with pid:(\d+)/.exec(log)?.[1]), "SIGKILL");
  await page.getByText("We have detected that your wallet has disconnected.").waitFor();
  // The menu has to keep working without a daemon, since it is the way to close the wallet and
  // start a new daemon.
  await page.getByRole("link", { name: "settings" }).click();
  await page.getByRole("button", { name: "Close Wallet" }).click();
  await page.getByRole("button", { name: "Confirm" }).click();
  await page.getByRole("button", { name: /^mine/ }).click();
  await page.getByRole("button", { name: "Open Wallet" }).click();
  await page.getByRole("button", { name: "Ask me later" }).click();
  await page.getByRole("link", { name: "settings" }).waitFor();
});

it("deletes the full node's damaged data only after a question that names their folder, and then closes", async () => {
  const home = await homeWith({ spv_mode: false });
  const programs = join(home, "programs");
  const data = join(home, ".vava/data/testnet3");
  // The data folder must exist beforehand, or its absence at the end would prove nothing.
  for (const folder of [programs, data]) await mkdir(folder, { recursive: true });
  // Stands in for the full node: it reports a checksum error on stderr and ends at once, which is
  // what brings up the offer to delete the data.
  await writeFile(join(programs, "vava"), "#!/bin/sh\necho 'block 7: checksum does not match' >&2\n", { mode: 0o755 });
  const quelmont = await startApplication({ home, args: [`--custombinpath=${programs}`] });
  const page = await quelmont.walletPage();
  // Confirms within the page only. The application then asks a second question outside the page,
  // which the test reads and answers separately.
  const pressDelete = async () => {
    await page.getByRole("button", { name: "Delete and Shutdown" }).click();
    await page.getByRole("button", { name: "Confirm" }).click();
  };
  await pressDelete();
  expect(await (await quelmont.question()).locator("#content").innerText()).toContain(data);
  await quelmont.answerConfirmation("Reject");
  // Rejecting leaves the page usable, so the same buttons work again. The check made while the
  // second question is open shows that neither the rejection nor the new request has deleted
  // anything.
  await pressDelete();
  await quelmont.question();
  expect(existsSync(data)).toBe(true);
  await quelmont.answerConfirmation("Accept");
  // The folder is checked after the process has ended, when the deletion must be complete.
  await quelmont.exited;
  expect(existsSync(data)).toBe(false);
});
