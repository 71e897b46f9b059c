/**
 * Starts what can run for one wallet at the same time, as a user does: a Lightning node with a channel, an open order on
 * the exchange, and the account mixer or the ticket auto-buyer.
 */
import type { Frame, Page } from "playwright-core";
import { expect } from "vitest";
import type { WalletConfig } from "#app/constants/config.ts";
import { UNIT_DIVISOR as COIN } from "#app/constants/tavrel.ts";
import type { Control } from "#simnet/control/client.ts";
import type { Application } from "./application.ts";
import { freePort } from "./ports.ts";
import { givePassphrase, openTab, PASSPHRASE } from "./wallet.ts";

/** The configuration of a wallet that may use the exchange and the auto-buyer. */
export const busyWallet = async (): Promise<Partial<WalletConfig>> => ({
  enableddex: true,
  dexwallet_rpcuser: "user",
  dexwallet_rpcpass: "password",
  dexwallet_host: `127.0.0.1:${await freePort()}`,
  show_staking_warning: false,
  autobuyer_settings: { balanceToMaintain: 100 * COIN, account: "default", maxFeePercentage: 1 },
});

/** Presses a button by keyboard, because notices may cover it for some seconds. */
export const press = (page: Frame, name: string) =>
  page.getByRole("button", { name, exact: true, disabled: false }).press("Enter");

/** Starts a Lightning node on an account of its own, and opens a channel with 10 of its 20 TAV. */
export const openChannel = async (page: Frame, control: Control) => {
  await page.getByRole("link", { name: "Lightning Transactions" }).click();
  for (let slide = 1; slide < 6; slide++) await press(page, "Next");
  await press(page, "I understand and accept the risks");
  await startNode(page);

  await openTab(page, "On-chain Transactions", "Receive");
  const address = page.getByText(/^Ts\w{33}$/);
  const other = await address.innerText();
  await page.getByRole("combobox").press("ArrowDown");
  await page.getByRole("option", { name: "LN Account" }).click();
  await expect.poll(() => address.innerText()).not.toBe(other);
  await control.pay(await address.innerText(), 20 * COIN);
  await control.mine();

  await openTab(page, "Lightning Transactions", "Channels");
  await press(page, "Search For Nodes");
  await page.getByPlaceholder("Search the network").fill("alder");
  await press(page, "Select Node");
  await page.getByLabel("Amount to Commit").fill("10");
  await press(page, "Create Channel");
  await page.getByRole("dialog", { name: "Channel Created" }).waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close", exact: true }).click();
  await control.mine(3);
  await page
    .getByRole("button", { name: /Local.*Remote/s })
    .getByText("Open")
    .waitFor();
};

export const startNode = async (page: Frame) => {
  await press(page, "Start and Unlock LN Wallet");
  await givePassphrase(page);
  await page.getByText("LN Account Overview").waitFor();
};

/** Connects the first account with the exchange, and places an order to sell 1.5 TAV. */
export const placeOrder = async (quelmont: Application, page: Frame): Promise<Page> => {
  await page.getByRole("link", { name: "DEX" }).click();
  await press(page, "Set DEX Passphrase");
  await page.getByLabel("New Passphrase", { exact: true }).fill(PASSPHRASE);
  await page.getByLabel("Confirm", { exact: true }).fill(PASSPHRASE);
  await press(page, "Continue");
  await press(page, "Click to reveal DEX Account Seed");
  await press(page, "I have copied the DEX Account Seed");
  await page.getByText("Select account", { exact: true }).click();
  await page.getByRole("option", { name: "default" }).click();
  await press(page, "Select an existing account");
  await press(page, "Connect TAV Wallet");
  await page.getByLabel("Private Passphrase", { exact: true }).fill(PASSPHRASE);
  await page.getByLabel("DEX Passphrase", { exact: true }).fill(PASSPHRASE);
  await press(page, "Continue");
  const exchange = await logInToExchange(quelmont, page);
  await exchange.getByLabel("Amount").fill("1.5");
  await exchange.getByLabel("Rate").fill("0.0003");
  await exchange.getByRole("button", { name: "Place order" }).click();
  await exchange.getByText("Sell 1.5 TAV").waitFor();
  return exchange;
};

/** Opens the exchange's window from its page, and leaves the wallet's in front, which may ask questions next. */
export const logInToExchange = async (quelmont: Application, page: Frame): Promise<Page> => {
  await press(page, "Launch DEX Window");
  const exchange = await quelmont.exchangeWindow();
  await exchange.getByLabel("DEX password").fill(PASSPHRASE);
  await exchange.getByRole("button", { name: "Log in" }).click();
  await quelmont.desktop.focus();
  return exchange;
};

/** Creates the mixer's accounts, and moves 5 TAV to the unmixed one. */
export const prepareMixer = async (quelmont: Application, page: Frame, control: Control) => {
  await openTab(page, "Privacy and Security", "Privacy");
  await press(page, "Create default Accounts");
  await givePassphrase(page);
  await page.getByLabel("Amount:").fill("5");
  await press(page, "Send to Self");
  await givePassphrase(page);
  await quelmont.answerConfirmation("Accept");
  await expect.poll(() => control.network.chain.unmined.size).toBe(1);
  await control.mine();
};

export const startMixer = async (page: Frame) => {
  await openTab(page, "Privacy and Security", "Privacy");
  await press(page, "Start Mixer");
  await givePassphrase(page);
  await page.getByText("Mixer is running").waitFor();
};

export const startAutoBuyer = async (page: Frame) => {
  await openTab(page, "Staking", "Purchase Tickets");
  await page.getByRole("switch", { name: "Turn on auto buyer" }).press("Enter");
  await givePassphrase(page);
  await page.getByRole("switch", { name: "Turn off auto buyer" }).waitFor();
};
