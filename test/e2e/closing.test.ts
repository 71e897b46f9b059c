/** Closes the wallet and the application, or restarts it with new settings, while something important is still going on. */
import { readdir } from "node:fs/promises";
import { join, resolve } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { type Application, dataDirectoryOf, reloadBy, startApplication } from "#test/harness/application.ts";
import { until } from "#test/harness/waiting.ts";
import { addWallet, homeWithWallet, openNewWallet, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";

/**
 * The delay has to be long enough for a test to see the notice about the waiting, and to look at
 * the network before the daemon has published.
 */
const SLOW_MS = 4000;
/**
 * A well-formed testnet address over a fixed hash of twenty bytes of 7, so each run pays the same
 * destination.
 */
const ADDRESS = checkEncode(new Uint8Array(20).fill(7), TestNetParams.PubKeyHashAddrID);

const control = async (quelmont: Application) => {
  const network = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
  onTestFinished(() => network.leave());
  await network.change({ blockSeconds: 0, recording: true });
  return network;
};

/** Fills in a payment, up to the question whether to sign it. */
const requestPayment = async (page: Frame) => {
  // The function returns after the click on Continue and doesn't wait for the question. Callers
  // that need the question wait for it or answer it themselves.
  await page.getByRole("link", { name: "On-chain Transactions" }).click();
  await page.getByRole("tab", { name: "Send" }).click();
  await page.locator("#amountInput-0").fill("7");
  await page.locator("#addressInput-0").fill(ADDRESS);
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
  await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();
};

/** Accepts a payment that the daemon publishes only after this time. */
const paySlowly = async (quelmont: Application, page: Frame, delayMs = SLOW_MS) => {
  const network = await control(quelmont);
  // The delay applies to the next such call, so it must be set before the payment is requested.
  await network.delayNext({ program: "vavidurid", call: "PublishTransaction" }, delayMs);
  await requestPayment(page);
  await quelmont.answerConfirmation("Accept");
  return network;
};

const openSettings = (page: Frame) => page.getByRole("link", { name: "settings" }).click();

/**
 * Returns right after the confirming click, while the closing itself may go on for seconds.
 */
const closeWallet = async (page: Frame) => {
  await openSettings(page);
  await page.getByRole("button", { name: "Close Wallet" }).click();
  await page.getByRole("button", { name: "Confirm" }).click();
};

// `close` only begins the closing and `isClosed` settles when it is complete, so the test can look
// at the network in between, for the wallet and the application alike.
it.each([
  {
    what: "wallet",
    close: (_: Application, page: Frame) => closeWallet(page),
    isClosed: (_: Application, page: Frame): Promise<unknown> =>
      page.getByRole("button", { name: "Create a New Wallet" }).waitFor(),
  },
  {
    what: "application",
    close: (quelmont: Application) => quelmont.closeWindow(),
    isClosed: (quelmont: Application): Promise<unknown> => quelmont.exited,
  },
])("sends an accepted payment before the $what closes", async ({ close, isClosed }) => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const { network } = await paySlowly(quelmont, page);
  await close(quelmont, page);
  await page.getByText("Your payment is being sent.").waitFor();
  // The daemon still holds the payment back while the notice is visible, so 0 here and 1 after the
  // closing prove that the closing waited for it.
  expect(network.chain.unmined.size).toBe(0);
  await isClosed(quelmont, page);
  expect(network.chain.unmined.size).toBe(1);
});

it("sends an accepted payment before the user's own texts reload the page", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const { network } = await paySlowly(quelmont, page);
  await quelmont.chooseMenu("View", "Load Custom Translation");
  // The choice of the file is what makes the page reload. A reload that didn't wait would come
  // within the four seconds of the delay, and the network would still have no payment.
  await reloadBy(page, () => quelmont.chooseFile());
  expect(network.chain.unmined.size).toBe(1);
});

it("sends an accepted payment before a signal ends the application", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const { network, calls } = await paySlowly(quelmont, await openWallet(quelmont));
  // until then, the page may not have heard of the user's answer
  await until("the signature", () => calls().find(({ call }) => call === "SignTransaction"));
  // with npm in between, one Ctrl+C can arrive as two signals
  for (const signal of ["SIGINT", "SIGTERM"] as const) quelmont.process.kill(signal);
  await quelmont.exited;
  expect(network.chain.unmined.size).toBe(1);
});

it("tells that a payment may be missing when the daemon doesn't answer, and opens the next wallet", async () => {
  const home = await homeWithWallet();
  await addWallet(home, "other");
  const quelmont = await startApplication({ home });
  const page = await openWallet(quelmont);
  // With five minutes instead of four seconds, the answer stays away, and the page has to tell the
  // user that the wallet doesn't answer.
  await paySlowly(quelmont, page, 300_000);
  await closeWallet(page);
  await page.getByText("The wallet does not answer").waitFor();
  await page.getByRole("button", { name: "Close Anyway" }).click();
  await openWallet(quelmont, "other");
  await page.getByRole("link", { name: "On-chain Transactions" }).click();
  await page.getByRole("tab", { name: "Send" }).click();
  // nothing of the first wallet's payment is left
  await page.locator("#amountInput-0").fill("1");
  // `count` doesn't wait for anything. The field filled in above shows that the form of the second
  // wallet is there already.
  expect(await page.getByText(/may have been sent|was sent/).count()).toBe(0);
});

it("asks nothing for a wallet that is being closed, and asks again for the next one", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const network = await control(quelmont);
  // the question comes after the first step of closing, and before the last
  await network.delayNext({ program: "vavidurid", call: "GetTransaction" }, SLOW_MS);
  // Twice the first delay, so that CloseWallet is still held back when GetTransaction is answered
  // after four seconds and the question would come.
  await network.delayNext({ program: "vavidurid", call: "CloseWallet" }, 2 * SLOW_MS);
  await requestPayment(page);
  await closeWallet(page);
  // Creating a wallet needs an accepted confirmation, so this step would fail if questions were
  // still suppressed after the closing.
  await openNewWallet(quelmont, "next");
});

it("locks the account of a payment whose confirmation was open when the page was reloaded", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const network = await control(quelmont);
  await requestPayment(page);
  await quelmont.question();
  // The pattern matches UnlockAccount and LockAccount and nothing else, and the last match tells
  // the state that the daemon was asked for last. Before the first of them the result is
  // undefined.
  const lastLock = () => network.calls().findLast(({ call }) => /^(Unl|L)ockAccount$/.test(call))?.call;
  // Proves that the account was open while the question waited. Otherwise a lock from earlier
  // could satisfy the last check.
  expect(lastLock()).toBe("UnlockAccount");
  await reloadBy(page, () => quelmont.chooseMenu("View", "Reload UI"));
  // The lock is requested in the course of the reload and may arrive after it, hence the poll.
  await expect.poll(lastLock).toBe("LockAccount");
});

it("completes a change of the passphrase before a restart, and leaves the other network's wallets alone", async () => {
  const home = await homeWithWallet();
  // names the programs explicitly, because `npm start` would otherwise add `--testnet`
  const quelmont = await startApplication({ home, args: [`--custombinpath=${resolve("build/simnet")}`] });
  const page = await openWallet(quelmont);
  const network = await control(quelmont);
  // The slow call keeps the change of the passphrase unfinished while the test goes on to choose
  // another network.
  await network.delayNext({ program: "vavidurid", call: "SetAccountPassphrase" }, SLOW_MS);
  await openSettings(page);
  await page.getByRole("tab", { name: "Privacy and Security" }).click();
  await page.getByRole("button", { name: "Update Private Passphrase" }).click();
  // Labels match by parts of their text, so without `exact` this one would also find "New Private
  // Passphrase".
  await page.getByLabel("Private Passphrase", { exact: true }).fill(PASSPHRASE);
  await page.getByLabel("New Private Passphrase", { exact: true }).fill("new");
  await page.getByLabel("Confirm", { exact: true }).fill("new");
  await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();

  await page.getByRole("tab", { name: "Connectivity" }).click();
  await page.getByRole("combobox", { name: "Network" }).press("ArrowDown");
  await page.getByRole("option", { name: "Mainnet" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Save" }).click();
  await page.getByText("Restarting with the new settings").waitFor();
  await page.getByText("Your passphrase is being changed.").waitFor();

  // The success has to be seen before the start page of the restarted application, which shows
  // that the restart waited for the change.
  await page.getByText("Successfully changed private passphrase.").waitFor();
  await page.getByRole("button", { name: "Create a New Wallet" }).waitFor();
  // The application now works with mainnet. Its directory exists, but nothing of the wallet used
  // before has come into it.
  expect(await readdir(join(dataDirectoryOf(home), "wallets/mainnet"))).toEqual([]);
});
