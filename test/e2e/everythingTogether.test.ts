/** One wallet runs a Lightning node, an order on the exchange, the mixer and the auto-buyer while it is closed or killed. */
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { beforeAll, expect, it, onTestFinished } from "vitest";
import { EXTERNALREQUEST_DEX, EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import { type Control, controlNetwork } from "#simnet/control/client.ts";
import { type Application, startApplication } from "#test/harness/application.ts";
import {
  busyWallet,
  logInToExchange,
  openChannel,
  placeOrder,
  prepareMixer,
  press,
  startAutoBuyer,
  startMixer,
  startNode,
} from "#test/harness/busyWallet.ts";
import { readOwnCoins, significantDigits } from "#test/harness/chainCoins.ts";
import { hasExchange } from "#test/harness/exchange.ts";
import { lockExchangePort } from "#test/harness/ports.ts";
import { addWallet, homeWithWallet, openWallet } from "#test/harness/wallet.ts";

/**
 * Uses the keyboard, and the first match, because a name can fit more than one link.
 */
const goTo = (page: Frame, link: string) => page.getByRole("link", { name: link }).first().press("Enter");

/** Closes the window, and expects the application to stay open and to say why. */
const expectRefusal = async (quelmont: Application, page: Frame, reason: string, answer = "Cancel") => {
  // The dialog's name is the reason for the refusal. Waiting until it is gone keeps the next step
  // from meeting the old dialog.
  await quelmont.closeWindow();
  await page.getByRole("dialog", { name: reason }).waitFor();
  await press(page, answer);
  await page.getByRole("dialog").waitFor({ state: "detached" });
};

/**
 * The last button depends on what is running: "Confirm" for an idle wallet, "Close Anyway" while
 * the mixer runs.
 */
const closeWallet = async (page: Frame, answer = "Confirm") => {
  await goTo(page, "settings");
  await press(page, "Close Wallet");
  await press(page, answer);
};

/** The accounts that the page has unlocked and not locked again. */
const unlockedAccounts = ({ calls }: Control): unknown[] => {
  // Replays the recorded calls in order: unlock 0, unlock 2, lock 2 leaves [0]. A request without
  // an account number counts as account 0.
  const unlocked = new Set<unknown>();
  for (const { call, request } of calls()) {
    const { accountNumber = 0 } = (request ?? {}) as { accountNumber?: number };
    if (call === "UnlockAccount") unlocked.add(accountNumber);
    if (call === "LockAccount") unlocked.delete(accountNumber);
  }
  return [...unlocked];
};

// The time limit of 15 minutes leaves room to wait for the port. Without the exchange the test is
// skipped, so nothing is locked.
beforeAll(() => (hasExchange ? lockExchangePort() : undefined), 900_000);

it.skipIf(!hasExchange)(
  "closes only when nothing is interrupted unasked, and loses nothing when it is killed",
  {
    timeout: 900_000,
  },
  async () => {
    const wallet = {
      ...(await busyWallet()),
      autobuyer_settings: { balanceToMaintain: 0, account: "mixed", maxFeePercentage: 1 },
    };
    const home = await homeWithWallet({
      wallet,
      settings: { allowed_external_requests: [EXTERNALREQUEST_STAKEPOOL_LISTING, EXTERNALREQUEST_DEX] },
    });
    // The second wallet stays unused until the end, where it shows whether anything of the first
    // one leaks into it.
    await addWallet(home, "other");
    const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
    onTestFinished(() => control.leave());
    // Recording starts before the application does, because unlockedAccounts can only judge calls
    // that were recorded.
    await control.change({ recording: true });

    const first = await startApplication({ home });
    let page = await openWallet(first);
    await openChannel(page, control);
    await placeOrder(first, page);
    await prepareMixer(first, page, control);
    await startMixer(page);
    // The refusals are provoked one after another. The mixer and then the auto-buyer are stopped
    // before the next attempt, so each dialog names the activity that is left, and finally the
    // open order.
    await expectRefusal(first, page, "Account Mixer Is Running");
    await press(page, "Stop Mixer");
    await page.getByText("Mixer is not running").waitFor();
    await startAutoBuyer(page);
    await expectRefusal(first, page, "Auto Ticket Buyer Still Running");
    await page.getByRole("switch", { name: "Turn off auto buyer" }).press("Enter");
    // The switch is named after what it would do next, so "Turn on" appears once the auto-buyer is
    // off.
    await page.getByRole("switch", { name: "Turn on auto buyer" }).waitFor();
    await expectRefusal(first, page, "DEX Open Orders", "Go back");
    // the exchange needs the first one for its order
    await expect.poll(() => unlockedAccounts(control)).toEqual([0]);

    // Starts the mixer again so that the kill hits a wallet with a channel, an order and a running
    // mixer at once.
    await startMixer(page);
    await first.kill();
    await first.checkNothingLeft();

    const quelmont = await startApplication({ home });
    page = await openWallet(quelmont);
    // The expected balance comes from the chain, not from the application. Both amounts are
    // reduced to their significant digits, because the page formats its total while atoms are a
    // plain number.
    const { atoms } = readOwnCoins(home, control);
    const total = page.getByRole("button", { name: /Total Balance/ });
    await expect.poll(async () => significantDigits(await total.innerText())).toBe(significantDigits(String(atoms)));
    await goTo(page, "Lightning Transactions");
    // The node doesn't run after the restart until it is started here; then the channel from
    // before the kill must be listed as open.
    await startNode(page);
    await page.getByRole("tab", { name: "Channels" }).press("Enter");
    await page
      .getByRole("button", { name: /Local.*Remote/s })
      .getByText("Open")
      .waitFor();
    await goTo(page, "DEX");
    const exchange = await logInToExchange(quelmont, page);
    // The order has survived the kill. It is cancelled here, as an open order would stand in the
    // way of closing.
    await exchange.getByText("Sell 1.5 TAV").waitFor();
    await exchange.getByRole("button", { name: "Cancel" }).click();
    await exchange.getByText("There are no open orders.").waitFor();
    await startMixer(page);
    await closeWallet(page, "Close Anyway");

    await openWallet(quelmont, "other");
    await page.getByRole("button", { name: /Total Balance:\s*500\.00000 TAV/ }).waitFor();
    // For the second wallet these pages must show their first-time setup, although the first
    // wallet has been through all three in the same session.
    for (const [link, text] of [
      ["Lightning Transactions", "Before you continue"],
      ["Privacy and Security", "Create default Accounts"],
      ["DEX", "Enable DEX"],
    ] as const) {
      await goTo(page, link);
      await page.getByText(text).first().waitFor();
    }
    await closeWallet(page);
    await page.getByText("Choose The Wallet To Access").waitFor();
    // With both wallets closed nothing is left to interrupt, so the window closes without a dialog
    // and the process ends with code 0.
    await quelmont.closeWindow();
    expect((await quelmont.exited).code).toBe(0);
    await quelmont.checkNothingLeft();
  },
);
