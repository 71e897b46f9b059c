// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, it, vi } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import { Snackbar } from "#app/components/Snackbar/index.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import type { testState } from "#test/page/testState.ts";
import { DexPage } from "./index.ts";

// Hoisted above the imports by Vitest, so the page under test talks to the in-memory bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// The tests look for headings and buttons in one shared document, so each must start without the
// page of the last.
afterEach(cleanup);

type Changes = NonNullable<Parameters<typeof testState>[0]>;

/** Opens the page with a client whose setup has reached the given state; `answers` are the client's. */
const open = (state: Changes, answers: Partial<Bridge["dex"]> = {}, config = memoryConfig()) => {
  // The default config is made anew for each call, so stored settings don't leak between tests. A
  // test passes its own to make storing fail, and the returned one shows what was written.
  const wallet = {
    getWalletCfg: () => config,
    getWalletPath: () => "/wallet",
    getDexLogs: async () => "[INF] started",
  };
  const page = openFakeWallet(wallet, state);
  // Adds the client's side of the bridge before the page is drawn, so its answers are in place for
  // the first render.
  putBridge({ wallet, dex: { user: async () => ({}), ...answers } });
  drawPage(
    <>
      <DexPage />
      <Snackbar />
    </>,
    page,
  );
  return { ...page, config, user: userEvent.setup() };
};

/**
 * Building blocks for the store states below: the DEX is switched on, the client runs and has a
 * passphrase, and the client's user has a running wallet.
 */
const enabled = { dexEnabled: true };
const running = { active: true, dexInit: true };
const connected = { assets: { 42: { wallet: { running: true } } } };

// Each row leaves out one step of the setup, and the title is that of the page for it. Some rows
// fix the precedence: a missing port is an error even with a running client, and `dexReady` leads
// to the launch page without a login, but not while the client lacks a passphrase. A user with a
// running wallet also gets there without a stored account.
it.each<{ title: string; walletLoader?: Changes["walletLoader"]; dex?: Changes["dex"]; grpc?: Changes["grpc"] }>([
  { title: "Enable DEX" },
  { title: "DEX", walletLoader: enabled, grpc: { startWalletServiceAttempt: true } },
  { title: "DEX", walletLoader: enabled, dex: { active: true, dexCheckInitAttempt: true } },
  { title: "DEX Error", walletLoader: enabled },
  { title: "DEX Error", walletLoader: { ...enabled, dexLacksPort: true }, dex: running },
  { title: "Set DEX Password", walletLoader: { ...enabled, dexReady: true }, dex: { active: true } },
  { title: "Launch DEX Window", walletLoader: { ...enabled, dexReady: true }, dex: running },
  { title: "DEX Login", walletLoader: enabled, dex: running },
  { title: "Confirm DEX Account Seed", walletLoader: enabled, dex: { ...running, loggedIn: true } },
  {
    title: "Launch DEX Window",
    walletLoader: { ...enabled, confirmDexSeed: true },
    dex: { ...running, loggedIn: true, user: connected },
  },
  {
    title: "Create DEX Account",
    walletLoader: { ...enabled, confirmDexSeed: true },
    dex: { ...running, loggedIn: true },
  },
  {
    title: "Connect TAV Wallet to DEX",
    walletLoader: { ...enabled, confirmDexSeed: true, dexAccount: "trading" },
    dex: { ...running, loggedIn: true },
  },
])("shows the first step that is missing: $title $walletLoader $dex", ({ title, ...state }) => {
  open(state);
  expect(screen.getByRole("heading", { level: 1 }).textContent).toBe(title);
});

it("asks for the seed's confirmation only once it is loaded, and retries after an error", async () => {
  // The first request fails and later ones succeed, which matches the wrong and then the right
  // passphrase in the loop.
  const exportSeed = vi.fn().mockRejectedValueOnce(new Error("incorrect password")).mockResolvedValue("AP8=");
  const { user, config } = open({ walletLoader: enabled, dex: { ...running, loggedIn: true } }, { exportSeed });
  const confirm = () => screen.getByRole<HTMLButtonElement>("button", { name: "I have copied the DEX Account Seed" });
  for (const passphrase of ["wrong", "right"]) {
    // Checked before each attempt, so it also proves that the failed one did not unlock the
    // confirmation.
    expect(confirm().disabled).toBe(true);
    await user.click(screen.getByRole("button", { name: "Click to reveal DEX Account Seed" }));
    await user.type(screen.getByLabelText("DEX Passphrase"), `${passphrase}{Enter}`);
  }
  expect(screen.getByText("Error: incorrect password")).toBeTruthy();
  expect(exportSeed.mock.calls).toEqual([["wrong"], ["right"]]);
  // The label is the same as in the loop, but with the seed loaded this click only uncovers it and
  // asks for no passphrase.
  await user.click(await screen.findByRole("button", { name: "Click to reveal DEX Account Seed" }));
  expect(screen.getByText("00ff")).toBeTruthy();
  await user.click(confirm());
  // The confirmation is the only thing written to the config; the seed itself is not stored there.
  expect(config.values).toEqual({ confirm_dex_seed: true });
  // With the seed confirmed and no account chosen yet, the setup moves on to the next missing
  // step.
  expect(screen.getByRole("heading", { name: "Create DEX Account" })).toBeTruthy();
});

// Here `login` resolves to false and does not throw, and the page must still treat that as a
// failed login and stay where it is.
it("a client that has stopped meanwhile is an error", async () => {
  const { user } = open(
    { walletLoader: { ...enabled, confirmDexSeed: true }, dex: running },
    { login: async () => false },
  );
  await user.click(screen.getByRole("button", { name: "Login" }));
  await user.type(screen.getByLabelText("DEX Passphrase"), "right{Enter}");
  expect(await screen.findByText("DEX Login Failed: Dex isn't active")).toBeTruthy();
  expect(screen.getByRole("heading", { name: "DEX Login" })).toBeTruthy();
});

// The client takes the passphrase "first" and then reports an error. Typing "first" logs in and
// continues to the seed; typing "other" fails to log in, but as the client now has a passphrase,
// the page asks for it and does not offer to set a new one.
it.each([
  { passphrase: "first", title: "Confirm DEX Account Seed" },
  { passphrase: "other", title: "DEX Login" },
])("continues with a client that has a passphrase although it reported a failure: $title", async (row) => {
  let known: string | undefined;
  const { user } = open(
    { walletLoader: enabled, dex: { active: true } },
    {
      init: async () => {
        // Set before the throw and regardless of what was typed, so the second row meets a client
        // that already has a different passphrase.
        known = "first";
        throw new Error("Connection dropped");
      },
      login: async (passphrase) => {
        if (passphrase !== known) throw new Error("incorrect password");
      },
      // Tells a setup that failed from one that took effect: false until `init` has run, true
      // afterwards despite its error.
      checkInit: async () => known !== undefined,
      exportSeed: async () => "AP8=",
    },
  );
  await user.click(screen.getByRole("button", { name: "Set DEX Passphrase" }));
  await user.type(screen.getByLabelText("Confirm"), row.passphrase);
  // Enter in this field submits, so the confirmation has to be filled in before it.
  await user.type(screen.getByLabelText("New Passphrase"), `${row.passphrase}{Enter}`);
  await screen.findByRole("heading", { name: row.title });
});

it("restores from a seed only when one was entered", async () => {
  const init = vi.fn(async () => null);
  const { user } = open({ walletLoader: { ...enabled, confirmDexSeed: true }, dex: { active: true } }, { init });
  const setPassphrase = async () => {
    await user.click(screen.getByRole("button", { name: "Set DEX Passphrase" }));
    await user.type(screen.getByLabelText("Confirm"), "new");
    await user.type(screen.getByLabelText("New Passphrase"), "new{Enter}");
  };
  // Ticking the box asks for a seed, and with none typed the attempt must stop before it reaches
  // the client.
  await user.click(screen.getByRole("checkbox"));
  await setPassphrase();
  expect(screen.getByText("You must enter a seed.")).toBeTruthy();
  expect(init).not.toHaveBeenCalled();
  await user.type(screen.getByRole("textbox", { name: "DEX Seed" }), "00ff");
  // Unticking the box drops the seed although "00ff" was typed, so `init` gets undefined as its
  // second argument.
  await user.click(screen.getByRole("checkbox"));
  await setPassphrase();
  expect(init.mock.calls).toEqual([["new", undefined]]);
});

it("does not select an account that can't be stored", async () => {
  const config = memoryConfig();
  // Fails on every write, so selecting an account can't be saved.
  config.set = () => {
    throw new Error("no space left on device");
  };
  const balances = [testAccount(0, "default"), testAccount(1, "mixed"), testAccount(2, "trading")];
  // Account 1 is the mixed one, so of the three balances only "default" and "trading" may be
  // offered.
  const walletLoader = { ...enabled, confirmDexSeed: true, mixedAccount: 1 };
  const { user } = open({ walletLoader, grpc: { balances }, dex: { ...running, loggedIn: true } }, {}, config);
  await user.click(screen.getByRole("combobox"));
  expect(screen.getAllByRole("option").map(({ textContent }) => textContent)).toEqual([
    expect.stringContaining("default"),
    expect.stringContaining("trading"),
  ]);
  await user.click(screen.getByRole("option", { name: /trading/ }));
  await user.click(screen.getByRole("button", { name: "Select an existing account" }));
  expect(await screen.findByText(/Failed to select an account for DEX: .*no space left/)).toBeTruthy();
  // The page has not moved on to connecting a wallet, so the unsaved account was not taken as
  // chosen.
  expect(screen.getByRole("heading", { name: "Create DEX Account" })).toBeTruthy();
});
