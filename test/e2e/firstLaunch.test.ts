/** Tests the first launch, later launches, and failing ones. */
import { join } from "node:path";
import { expect, it } from "vitest";
import { controlNetwork } from "#simnet/control/client.ts";
import { startApplication } from "#test/harness/application.ts";
import { homeWith, makeHome } from "#test/harness/wallet.ts";

it("asks the questions of the first run only once", async () => {
  const home = await makeHome();
  // With a German locale in the environment, the first screen must already offer "Deutsch", and
  // the buttons pressed below carry German labels.
  const first = await startApplication({ home, env: { LANG: "de_AT.UTF-8" } });
  const page = await first.walletPage();
  const press = (name: string | RegExp) => page.getByRole("button", { name }).click();
  await page.getByText("Deutsch").waitFor();
  await press("Weiter");
  await press(/^Standard/);
  await press(/^SPV einschalten/);
  await press("Überspringen");
  await page.getByRole("button", { name: "Neue Wallet erstellen" }).waitFor();
  await first.stop();

  // This launch passes no LANG, so the German label is expected to come from what the first run
  // saved in the same home. The button must appear without any key or click before it.
  const second = await startApplication({ home });
  await (await second.walletPage()).getByRole("button", { name: "Neue Wallet erstellen" }).waitFor();
});

it("shows why the full node doesn't start, and closes", async () => {
  const home = await homeWith({ spv_mode: false });
  const network = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  // The failure has to be ordered before the application starts, because it applies to the node's
  // next start. That start uses it up, so the later launch with the same home gets as far as the
  // wallet screen.
  await network.failNextStart({ program: "vava" }, "the data directory is in use");
  const quelmont = await startApplication({ home });
  const page = await quelmont.walletPage();
  await page.getByRole("textbox", { name: "Daemon Error" }).waitFor();
  expect(await page.getByRole("textbox").inputValue()).toContain("data directory is in use");
  await page.getByRole("button", { name: "Close Quelmont" }).click();
  // Code 0 without a signal means that the application ended by itself in the normal way. Waiting
  // for it also makes sure that the first process is gone before the next one opens the same home.
  expect(await quelmont.exited).toEqual({ code: 0, signal: null });

  const again = await startApplication({ home });
  await (await again.walletPage()).getByRole("button", { name: "Create a New Wallet" }).waitFor();
  network.leave();
});

it("lets the user cancel the wait for a full node without peers", async () => {
  // With `daemon_start_advanced` the application stops at a screen with a "Skip" button before it
  // starts the node.
  const home = await homeWith({ spv_mode: false, daemon_start_advanced: true });
  const network = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  await network.failNextStart({ program: "vava" }, "lonely");
  const quelmont = await startApplication({ home });
  const page = await quelmont.walletPage();
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await press("Skip");
  await page.getByText("Starting Daemon...").waitFor();
  // wait until the node runs, because the simulated lack of peers applies only to its next start
  await page.getByText(/TAVD:/).waitFor();
  await press("Cancel Loading");
  // "Skip" is back once cancelling has returned to the screen before the node's start. The second
  // press starts the node again, this time with peers.
  await page.getByRole("button", { name: "Skip" }).waitFor();
  // cancelling must not show an error
  expect(await page.getByRole("alert").count()).toBe(0);
  await press("Skip");
  await page.getByRole("button", { name: "Create a New Wallet" }).waitFor();
  network.leave();
});
