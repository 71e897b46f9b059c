// @vitest-environment happy-dom
/**
 * Random test: clicks and types at random, while the daemons are slow, fail, or are killed. Afterwards it must always
 * be possible to open the wallet that existed before.
 *
 * WALK_STEPS sets the number of steps, and WALK_SEED another sequence.
 */
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import fc from "fast-check";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setAccountsPass } from "#app/actions/accounts/accountPassphrases.ts";
import { closeWalletRequest } from "#app/actions/WalletLoaderActions.ts";
import { App } from "#app/containers/App/App.tsx";
import { ThemeProvider } from "#app/du-do/index.ts";
import { encodeMnemonic } from "#app/helpers/mnemonic.ts";
import { PageRouter } from "#app/index/PageRouter.tsx";
import { StoreProvider } from "#app/store/react.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE, pause } from "#test/page/launch.ts";

// Vitest hoists this call above the imports, so the application's modules already receive the test
// bridge when they are first loaded.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * The way back is tried after each full 20 steps: 40 steps give two attempts, 50 also give two,
 * and fewer than 20 give none, which leaves only the final check of the wallet list.
 */
const STEPS = Number(process.env.WALK_STEPS ?? 40);
/**
 * The same seed gives the same numbers, but the daemons' timing can still lead the walk to other
 * screens.
 */
const SEED = Number(process.env.WALK_SEED ?? 1);
/** The number of random steps before the test opens the wallet. */
const WALK_LENGTH = 20;

let home: Home;
/**
 * Filled by the test before the walk begins, because `use` pastes these words into the seed's
 * fields.
 */
let words: string[];
// The provoked failures would flood the output, so console.error is silenced. The stubbed
// requestIdleCallback never runs its callback, which keeps idle work out of the walk.
beforeEach(() => {
  vi.spyOn(console, "error").mockReturnValue();
  vi.stubGlobal("requestIdleCallback", () => 0);
});
// The application is unmounted first, so that it is no longer rendered when its home is removed.
afterEach(async () => {
  cleanup();
  await home.remove();
});

/**
 * Mixes input that fits some field with input that does not: an existing wallet's name, a blank, a
 * path that leads out of the directory, the right and a wrong passphrase, 64 hex digits, and an
 * odd number of them.
 */
const names = ["savings", "mine", "other one", " ", "../savings", PASSPHRASE, "wrong", "5a".repeat(32), "5a5", "apple"];
/**
 * The walk picks an entry with one random number and passes another, from which callOf chooses the
 * call to disturb. Stopping the node is not awaited, so the walk goes on while it shuts down.
 */
const troubles: ((home: Home, number: number) => unknown)[] = [
  ({ control }, number) => control.delayNext({ program: "vavidurid", call: callOf(number) }, 300),
  ({ control }, number) => control.delayNext({ program: "vavidurid", call: callOf(number) }, 3000),
  ({ control }, number) => control.refuseNext({ program: "vavidurid", call: callOf(number) }, "out of order"),
  ({ control }) => control.loseStream({ program: "vavidurid", call: "SpvSync" }),
  ({ control }) => control.loseStream({ program: "vavidurid", call: "RpcSync" }),
  ({ daemons }) => daemons.stop(),
  ({ node }) => void node.stop(),
];
const calls = [
  ...["Version", "OpenWallet", "CreateWallet", "CreateWatchingOnlyWallet", "GenerateRandomSeed"],
  ...["DecodeSeed", "SpvSync", "RpcSync", "Accounts", "NextAddress", "Network"],
];
/**
 * With eleven calls, 25 gives 25 % 11 = 3, CreateWatchingOnlyWallet. The numbers come from fc.nat
 * and are not negative, so the index is always in range.
 */
const callOf = (number: number) => calls[number % calls.length]!;

const nameOf = (element: Element) => element.getAttribute("aria-label") ?? element.textContent;
/** The controls that a user could click, except Confirm, which would remove a wallet. */
const usable = () =>
  Array.from(document.querySelectorAll<HTMLElement>("button, input, a[href]")).filter(
    (element) =>
      !element.matches(":disabled") && !element.closest("[inert], [hidden]") && nameOf(element) !== "Confirm",
  );

/**
 * Compared as prefixes by `leads`, so "Create" also covers longer names that begin with it.
 */
const waysOn = ["Create", "Restore", "Creating", "Continue", "Create Wallet", "Open Wallet", "savings"];
/**
 * The order counts: openSavings clicks the first of these that it finds on the screen.
 */
const waysBack = ["Ask me later", "Cancel", "Go back", "Close", "Back", "Skip", "Finish"];
const leads = (element: Element, ways: readonly string[]) => ways.some((way) => nameOf(element)?.startsWith(way));

/** Controls that are used less often. */
const sideWays = "[class*=topLinks] *, [class*=cardWrapper], [aria-label=Documentation]";

/** The control's weight in the random choice: higher for those that lead to the next screen. */
const weightOf = (element: Element) =>
  leads(element, waysOn) ? 12 : element.matches("form input, #walletNameInput") ? 6 : 1;

/** Keys that are pressed wherever the focus is. */
const keys = ["Tab", "Enter", "Escape", " ", "ArrowDown", "ArrowUp", "ArrowLeft", "Home", "Backspace", "a"];
/**
 * If Confirm has the focus, Enter or the space key would press it and remove a wallet, so Escape
 * is sent instead. Otherwise 13 gives keys[3], the space key.
 */
const pressKey = (number: number) => {
  const isRemoval = nameOf(document.activeElement ?? document.body) === "Confirm";
  return userEvent.keyboard(`{${isRemoval ? "Escape" : keys[number % keys.length]}}`);
};

/**
 * Buttons, links and checkboxes are clicked; other inputs get a value and perhaps a key after it.
 */
const use = (element: HTMLElement, number: number) => {
  if (!(element instanceof HTMLInputElement) || element.type === "checkbox") return void fireEvent.click(element);
  // For an odd number the whole seed is pasted into the one field; for an even one the field is
  // filled like the others.
  if (element.matches("[role=combobox]") && number % 2) {
    return void fireEvent.paste(element, { clipboardData: { getData: () => words.join(" ") } });
  }
  // Three of four numbers put the right passphrase into a password field, as the walk would
  // otherwise rarely get past it. Number 8 is a multiple of 4 and gives names[8], "5a5".
  const value = element.type === "password" && number % 4 ? PASSPHRASE : names[number % names.length]!;
  element.focus();
  fireEvent.change(element, { target: { value } });
  // The remainders 3 and 4 have no entry, so in two of five cases the text stays without a key
  // press.
  const key = ["Enter", "Escape", "Tab"][number % 5];
  if (key) fireEvent.keyDown(element, { key, keyCode: key === "Enter" ? 13 : 0 });
};

/** The steps that lead back from any screen. */
const openSavings = async (page: Launched) => {
  const path: string[] = [];
  const end = Date.now() + 30_000;
  while (Date.now() < end) {
    await pause(20);
    const { pathname } = page.history.location;
    const open = page.store.getState().walletLoader.selectedWallet?.value.wallet;
    // these routes have the menu, with the settings from which a wallet can be closed
    if (pathname === "/home" || pathname === "/walletError") {
      // The wallet is closed in either case, so that the walk can go on from the start page. Only
      // "savings" on /home ends the loop; `open` was read before the closing and still holds the
      // name.
      await page.store.dispatch(closeWalletRequest());
      if (open === "savings" && pathname === "/home") return;
      continue;
    }
    const buttons = usable().filter((element) => element.tagName === "BUTTON");
    const found = (name: string) => buttons.find((button) => leads(button, [name]));
    // While savings is loading, waysBack must not be used: "Cancel Loading" begins with "Cancel",
    // and clicking it would abort the very opening that is awaited.
    const isOnItsWay = open === "savings" && (found("Open Wallet") || found("Cancel Loading"));
    const next = found("savings") ?? (isOnItsWay ? found("Open Wallet") : undefined);
    // If savings is on its way and offers no button, nothing is clicked and the loop looks again,
    // except that "Ask me later" is always accepted.
    const way = next ?? (isOnItsWay ? undefined : waysBack.map(found).find(Boolean)) ?? found("Ask me later");
    if (!way) continue;
    path.push(nameOf(way)!);
    fireEvent.click(way);
  }
  throw new Error(`no way back from ${page.history.location.pathname}: ${path.slice(-12).join(", ")}`);
};

it.each([
  { mode: "by SPV", isAdvanced: false },
  { mode: "with a full node", isAdvanced: true },
])(
  "$mode: a wallet can be opened after any random input and daemon failures",
  async ({ isAdvanced }) => {
    home = await createHome({ spv_mode: !isAdvanced, daemon_start_advanced: isAdvanced });
    // This first launch only creates the wallet and closes it again. The walk uses a second launch
    // on the same home, which has to find it there.
    const first = launch(home);
    if (isAdvanced) {
      await first.reaches("startAdvancedDaemon");
      first.send({ type: "CONTINUE" });
    }
    await first.create("savings");
    await first.openWallet();
    await first.store.dispatch(setAccountsPass(PASSPHRASE));
    await first.store.dispatch(closeWalletRequest());

    words = await encodeMnemonic("5a".repeat(32));
    const page = launch(home);
    const themes = { light: {}, dark: {} };
    render(
      <ThemeProvider themes={themes} defaultThemeName="light">
        <StoreProvider store={page.store}>
          <PageRouter history={page.history}>
            <App />
          </PageRouter>
        </StoreProvider>
      </ThemeProvider>,
    );
    await eventually(() => screen.getByRole("button", { name: /^savings/ }));
    // Each step uses three numbers, so 40 steps need 120, and step 2 takes those at the indexes 6
    // to 8.
    const numbers = fc.sample(fc.nat(), { seed: SEED, numRuns: 3 * STEPS });
    const walked: string[] = [];
    for (let step = 0; step < STEPS; step++) {
      // If the last step led out of the start page, the wallet is closed to bring the walk back to
      // it.
      if (!page.history.location.pathname.startsWith("/getstarted")) await page.store.dispatch(closeWalletRequest());
      const [choice, value, trouble] = numbers.slice(3 * step) as [number, number, number];
      // One number in eight causes a trouble, before the step's own input, so that the input meets
      // it.
      if (trouble % 8 === 0) await troubles[value % troubles.length]!(home, choice);
      // Each control is repeated as often as its weight. With one control each of the weights 12,
      // 6 and 1 the list has 19 entries, and the first is chosen in 12 of 19 cases. The side ways
      // take part only if `value` is a multiple of 12.
      const elements = usable()
        .filter((element) => value % 12 === 0 || !element.matches(sideWays))
        .flatMap((element) => Array<HTMLElement>(weightOf(element)).fill(element));
      // Without usable controls the remainder is NaN and the element undefined; such a step
      // presses a key or just pauses.
      const element = elements[choice % elements.length];
      if (choice % 7 === 0) {
        walked.push(`key ${keys[value % keys.length]}`);
        await pressKey(value);
      } else if (element) {
        walked.push(`${nameOf(element) || element.id}`);
        use(element, value);
      }
      // The pause is 0 to 59 ms, so some inputs arrive while the screen is still reacting to the
      // one before.
      await pause(value % 60);
      if (step % WALK_LENGTH === WALK_LENGTH - 1) {
        // The error is extended with the controls and keys of the last 20 steps, to show what led
        // to the dead end.
        await openSavings(page).catch((error) => {
          throw new Error(`${error.message}, after ${walked.slice(-WALK_LENGTH).join(" | ")}`);
        });
      }
    }
    expect(home.wallets()).toContain("savings");
  },
  120_000 + STEPS * 1000,
);
