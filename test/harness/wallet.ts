/** Creates what most end-to-end tests need first: a home with settings, and an open wallet in it. */
import { randomInt } from "node:crypto";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { onTestFinished } from "vitest";
import type { GlobalConfig, WalletConfig } from "#app/constants/config.ts";
import { required } from "#app/helpers/required.ts";
import type { ListedVSP } from "#app/helpers/serviceAnswers.ts";
import { openTestNetwork } from "#test/simnet/testNetwork.ts";
import { type Application, dataDirectoryOf } from "./application.ts";
import { giveNodeOwnPort } from "./ports.ts";

export const PASSPHRASE = "correct horse";

const configOf = (home: string) => join(dataDirectoryOf(home), "config.json");

/** Creates a home for all applications of one test. Without `config`, there is no settings file. */
export const makeHome = async (config?: Partial<GlobalConfig>): Promise<string> => {
  const home = await mkdtemp(join(tmpdir(), "quelmont-test-"));
  // runs after the applications' own clean-up, which is registered later
  onTestFinished(() => rm(home, { recursive: true, force: true }));
  if (!config) return home;
  await giveNodeOwnPort(dataDirectoryOf(home));
  await writeFile(configOf(home), JSON.stringify(config));
  return home;
};

/** Creates a home in which the questions of the first run are answered: SPV mode on the test network. */
export const homeWith = (settings: Partial<GlobalConfig> = {}): Promise<string> => {
  const answered = { set_language: false, show_privacy: false, show_spvchoice: false, show_tutorial: false };
  return makeHome({ ...answered, locale: "en", network: "testnet", spv_mode: true, ...settings });
};

export const storedSettings = async (home: string): Promise<GlobalConfig> =>
  JSON.parse(await readFile(configOf(home), "utf8"));

/**
 * Creates a home with a wallet in it, for tests whose subject is not its creation: much faster than through the
 * screens. The wallet holds the 500 TAV that the local network gives to a new wallet, and blocks are mined only on
 * request.
 */
export const homeWithWallet = async ({
  name = "mine",
  settings = {},
  wallet = {},
}: {
  name?: string;
  settings?: Partial<GlobalConfig>;
  wallet?: Partial<WalletConfig>;
} = {}): Promise<string> => {
  const home = await homeWith({ auto_wallet_launching: false, ...settings });
  await addWallet(home, name, wallet);
  return home;
};

/** The byte that the latest wallet's seed repeats. Two wallets with the same seed would share their coins. */
let seedByte = randomInt(255);

/** Adds a wallet like that of `homeWithWallet`. */
export const addWallet = async (home: string, name: string, wallet: Partial<WalletConfig> = {}): Promise<void> => {
  const wallets = join(dataDirectoryOf(home), "wallets/testnet");
  const network = await openTestNetwork({ directory: join(home, ".quelmont-simnet"), wallets, passphrase: PASSPHRASE });
  seedByte = (seedByte % 255) + 1;
  await network.create(name, seedByte);
  await network.control.mine();
  await network.close();
  await writeFile(join(wallets, name, "config.json"), JSON.stringify({ discoveraccounts: true, ...wallet }));
};

const pressOpen = async (page: Frame) => {
  await page.getByRole("button", { name: "Open Wallet" }).click();
  await page.getByRole("button", { name: "Ask me later" }).click();
};

/** The last steps of creating or restoring a wallet. */
const createAndOpen = async (quelmont: Application, page: Frame) => {
  await page.getByLabel("Private passphrase", { exact: true }).fill(PASSPHRASE);
  await page.getByLabel("Repeat Private Passphrase").fill(PASSPHRASE);
  await page.getByRole("button", { name: "Create Wallet" }).click();
  await quelmont.answerConfirmation("Accept");
  await pressOpen(page);
};

/** Opens a wallet from the list on the first screen. */
export const openWallet = async (quelmont: Application, name = "mine") => {
  const page = await quelmont.walletPage();
  await page.getByRole("button", { name }).first().click();
  await pressOpen(page);
  await page.getByRole("link", { name: "settings" }).waitFor();
  return page;
};

/** Creates a wallet on the screens, and opens it. */
export const openNewWallet = async (quelmont: Application, name = "mine") => {
  const page = await quelmont.walletPage();
  await page.getByRole("button", { name: "Create a New Wallet" }).click();
  await page.getByLabel("Wallet Name").fill(name);
  await page.getByRole("button", { name: "Creating" }).click();
  await page.getByText("Copy seed words to clipboard").waitFor();
  await page.getByRole("button", { name: "Continue" }).click();
  await createAndOpen(quelmont, page);
  await page.getByRole("link", { name: "settings" }).waitFor();
  return page;
};

/** Restores a wallet from a seed, given as hexadecimal text, up to the first question of its setup. */
export const restoreWallet = async (quelmont: Application, seed: string, name = "old") => {
  const page = await quelmont.walletPage();
  await page.getByRole("button", { name: "Restore Existing Wallet" }).click();
  await page.getByLabel("Wallet Name").fill(name);
  await page.getByRole("button", { name: "Continue" }).click();
  await page.getByText("hex", { exact: true }).click();
  await page.locator("#seedHexInput").fill(seed);
  await createAndOpen(quelmont, page);
  return page;
};

/** Returns a function that finds a VSP's host by its fee in percent. `VSPS` describes the local network's VSPs. */
export const vspHosts = async (page: Frame): Promise<(feePercentage: number) => string> => {
  const listed = (await page.evaluate("wallet.getAllVSPs()")) as ListedVSP[];
  const ofTestnet = listed.filter(({ vspData }) => vspData.network === "testnet");
  return (fee) => required(ofTestnet.find(({ vspData }) => vspData.feepercentage === fee)?.host, `VSP of ${fee} %`);
};

/** Opens a tab of a screen from the side bar. */
export const openTab = async (page: Frame, screen: string, tab: string) => {
  await page.getByRole("link", { name: screen }).first().click();
  await page.getByRole("tab", { name: tab }).click();
};

/** Answers the dialog that asks for the wallet's passphrase. */
export const givePassphrase = async (page: Frame) => {
  await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
  await page.getByLabel("Private Passphrase").press("Enter");
};
