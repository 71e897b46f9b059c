/** Changes the settings in the real application: they apply at once or after a restart, and are stored. */
import { join, resolve } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { startApplication } from "#test/harness/application.ts";
import { homeWith, homeWithWallet, openWallet, storedSettings } from "#test/harness/wallet.ts";

const openSettings = (page: Frame) => page.getByRole("link", { name: "settings" }).click();
const openTab = (page: Frame, name: string) => page.getByRole("tab", { name }).click();

/**
 * The arrow key opens the list without a click. `exact` keeps an option from being matched by a
 * part of its name.
 */
const choose = async (page: Frame, label: string, option: string) => {
  await page.getByRole("combobox", { name: label }).press("ArrowDown");
  await page.getByRole("option", { name: option, exact: true }).click();
};

/**
 * Matches digits and commas followed by "atoms", such as "1,000 atoms", but no amount with a
 * decimal point. Finding the button thus shows both that a wallet is open and that the unit was
 * applied.
 */
const balanceInAtoms = (page: Frame) => page.getByRole("button", { name: /^Total Balance: [\d,]+ atoms/ });

/** The language, the theme and the motion of the page. */
const lookOf = (page: Frame) =>
  page.evaluate(() => ({ lang: document.documentElement.lang, ...document.documentElement.dataset }));

it("stores and applies every setting", async () => {
  const home = await homeWithWallet();
  const first = await startApplication({ home });
  const page = await openWallet(first);
  // this button's tooltip covers the link to the settings, and must not block a click
  await page.getByRole("button", { name: "Rescan" }).hover();
  await page.getByRole("tooltip").waitFor();
  await openSettings(page);

  await openTab(page, "General");
  await page.getByRole("checkbox", { name: /Launch wallet immediately/ }).check();
  await page.getByRole("radio", { name: /UTC/ }).check();
  await choose(page, "Displayed Units", "atoms");
  await choose(page, "UI Animations", "Disabled");
  await choose(page, "Tonality", "Dark");
  await choose(page, "Locale", "English (AU)");
  // `lookOf` merges the `lang` attribute with all data attributes of the root element, and
  // `toEqual` compares the whole: a further data attribute would fail the test.
  const wanted = { lang: "en-AU", theme: "dark", motion: "off" };
  await expect.poll(() => lookOf(page)).toEqual(wanted);
  await balanceInAtoms(page).waitFor();

  await openTab(page, "Privacy and Security");
  await page.getByRole("checkbox", { name: /Update Check/ }).check();
  await page.getByRole("checkbox", { name: /Network Information/ }).check();

  await openTab(page, "Connectivity");
  await page.getByLabel("SPV Connect").fill("127.0.0.1, localhost:19108");
  await page.getByLabel("SPV Connect").press("Enter");

  // The stored values differ from the labels chosen: "Disabled" becomes `false`, and "English
  // (AU)" becomes "en-AU". The text for SPV Connect is split at the comma alone, so the second
  // address keeps its leading space.
  const kept = {
    auto_wallet_launching: true,
    timezone: "utc",
    ui_animations: false,
    theme: "dark",
    locale: "en-AU",
    allowed_external_requests: ["EXTERNALREQUEST_UPDATE_CHECK", "EXTERNALREQUEST_NETWORK_STATUS"],
    spv_connect: ["127.0.0.1", " localhost:19108"],
  };
  // The file is polled, because it may be written after the page has changed. The first
  // application is stopped only then, and the second one starts from the same home.
  await expect.poll(() => storedSettings(home)).toMatchObject(kept);
  await first.stop();

  const network = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  // Recording has to begin before the second start, or the daemon's `SpvSync` call could be
  // missed.
  await network.change({ recording: true });
  const second = await startApplication({ home });
  const again = await second.walletPage();
  await again.getByText("mine", { exact: true }).click();
  // opens automatically, as set before
  await balanceInAtoms(again).waitFor();
  expect(await lookOf(again)).toEqual(wanted);
  // The addresses from the settings reach the daemon as they were stored, including the space in
  // front of the second one.
  expect(network.calls().find(({ call }) => call === "SpvSync")?.request).toEqual({ spvConnect: kept.spv_connect });
  network.leave();
  await openSettings(again);
  await openTab(again, "General");
  const choices = await again.getByRole("tabpanel").innerText();
  for (const choice of ["atoms", "Dark", "English (AU)", "Disabled"]) expect(choices).toContain(choice);
  // Whether a radio button is checked can't be seen in the panel's text, so it is asked for
  // separately.
  expect(await again.getByRole("radio", { name: /UTC/ }).isChecked()).toBe(true);
});

it("changes the network after a confirmation, and lists the wallets of each", async () => {
  const home = await homeWithWallet();
  // names the programs explicitly, because `npm start` would otherwise add `--testnet`
  const quelmont = await startApplication({ home, args: [`--custombinpath=${resolve("build/simnet")}`] });
  const page = await openWallet(quelmont);
  await openSettings(page);
  await choose(page, "Network", "Mainnet");
  // The choice takes effect with "Save" in the dialog, not with the selection in the list.
  await page.getByRole("dialog").getByRole("button", { name: "Save" }).click();

  await page.getByRole("button", { name: "Create a New Wallet" }).waitFor();
  expect(await storedSettings(home)).toMatchObject({ network: "mainnet" });
  // `count()` doesn't wait. The button for a new wallet has already shown that the start page is
  // there, so a count of 0 means that the testnet wallet isn't listed, not that the page is still
  // loading.
  expect(await page.getByText("mine", { exact: true }).count()).toBe(0);

  // `openSettings` looks for a link, but with no wallet open, the settings are reached by a
  // button.
  await page.getByRole("button", { name: "Settings" }).click();
  await choose(page, "Network", "Testnet");
  await page.getByRole("dialog").getByRole("button", { name: "Save" }).click();
  // The wallet is listed again, so changing the network has hidden it and not removed it.
  await page.getByText("mine", { exact: true }).waitFor();
});

it("keeps settings that the command line has set", async () => {
  // The stored values contradict the arguments below, mainnet against `--testnet` and `false`
  // against `--spv`, so that the test can tell the two sources apart.
  const home = await homeWith({ network: "mainnet", spv_mode: false });
  const quelmont = await startApplication({ home, args: ["--testnet", "--spv", "--spvconnect=127.0.0.1"] });
  const page = await quelmont.walletPage();
  await page.getByRole("button", { name: "Settings" }).click();
  // `includeHidden` also finds a combobox that is hidden from the accessibility tree, and `exact`
  // keeps "SPV" from matching longer names.
  for (const name of ["Network", "SPV"])
    expect(await page.getByRole("combobox", { name, exact: true, includeHidden: true }).isDisabled()).toBe(true);
  expect(await page.getByLabel("SPV Connect").isDisabled()).toBe(true);

  await openTab(page, "General");
  await choose(page, "Tonality", "Dark");
  // Storing the theme must not write the command line's values along with it: the file still says
  // mainnet and no SPV, though the application runs with the opposite.
  await expect.poll(() => storedSettings(home)).toMatchObject({ theme: "dark", network: "mainnet", spv_mode: false });
});

it("shows the programs' log output while they run", async () => {
  // SPV mode is off so that vava runs too, as its log is the first one opened below.
  const quelmont = await startApplication({ home: await homeWithWallet({ settings: { spv_mode: false } }) });
  const page = await openWallet(quelmont);
  await openSettings(page);
  await openTab(page, "Logs");
  const log = page.getByRole("textbox", { name: "Log" });
  // Pairs a program's button with a text that its log must contain sooner or later.
  for (const [program, line] of [
    ["vava", "[INF] "],
    ["vavidurid", "gRPC server listening"],
    ["quelmont", "Wallet"],
  ] as const) {
    await page.getByRole("button", { name: program, exact: true }).click();
    await expect.poll(() => log.inputValue()).toContain(line);
    // The second click closes this log again. With two open, `log` would match two text boxes, and
    // `inputValue()` would fail.
    await page.getByRole("button", { name: program, exact: true }).click();
  }
});
