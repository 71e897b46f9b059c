// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createActor } from "xstate";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { SetupWalletConfigMachine, type SetupWalletInput } from "#app/stateMachines/SetupWalletConfigMachine.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import type { testState } from "#test/page/testState.ts";
import { SetupWallet } from "./index.ts";

// Vitest moves this call above the imports, so the modules under test get the bridge in memory
// from the start.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Without void, the spy would be returned, and Vitest calls a function returned from beforeEach as
// its teardown.
beforeEach(() => void vi.spyOn(console, "error").mockReturnValue());
// Removes the drawn page, so that the next test's queries don't find its buttons.
afterEach(cleanup);

type State = Parameters<typeof testState>[0];

/**
 * Encrypted by default, which means that the passphrase step has nothing to do.
 */
const account = (accountNumber: number, accountName = `account-${accountNumber}`) => ({
  accountNumber,
  accountName,
  encrypted: true,
});

/** Opens the setup steps for a wallet. `coinjoin` contains its accounts' sums of mixed outputs. */
const setUp = (
  grpc: object,
  {
    coinjoin = 0,
    getAllVSPs,
    getCoinjoinOutputs = async () => ({ dataList: [{ accountNumber: 1, coinjoinTxsSum: coinjoin }] }),
    ...input
  }: SetupWalletInput & {
    /**
     * The sum for account 1. The default of 0 makes the setup skip the step for mixed accounts.
     */
    coinjoin?: number;
    getAllVSPs?: () => Promise<unknown>;
    getCoinjoinOutputs?: () => Promise<unknown>;
  } = {},
) => {
  const config = memoryConfig({ used_vsps: [{ host: "vsp.org", ballotdversion: "1.0.0", minVspVersion: "1.1.0" }] });
  const calls = {
    getWalletCfg: () => config,
    setAccountPassphrase: vi.fn(async (...args: unknown[]) => {
      // The fourth argument is the passphrase. Only the word "refused" fails, so a test chooses
      // the outcome by what it passes.
      if (args[3] === "refused") throw new Error("no such passphrase");
    }),
    renameAccount: vi.fn(async () => {}),
    getAllVSPs: vi.fn(getAllVSPs),
    getCoinjoinOutputspByAcctReq: getCoinjoinOutputs,
  };
  // Must come before the page is drawn, because the first steps already call the wallet through
  // the bridge.
  putBridge({ wallet: calls as never });
  const chart = createActor(SetupWalletConfigMachine, { input }).start();
  // The given grpc values are spread last, so a test's own balances replace the single default
  // account.
  const state = {
    daemon: { walletName: "mine" },
    grpc: { walletService: "wallet", balances: [account(0, "default")], ...grpc },
  } as State;
  const page = drawPage(
    <SetupWallet settingUpWalletRef={chart} LoadingPageComponent="waiting" onCancelLoadingWallet={() => {}} />,
    {
      path: "/",
      state,
    },
  );
  // The page starts at "/", so reaching "/home" shows that the setup went through all its steps.
  // The mocks are returned for checks on their calls.
  return { ...calls, config, isHome: () => waitFor(() => expect(page.history.location.pathname).toBe("/home")) };
};

/**
 * Submits a passphrase the way a user does: the step's Continue opens the dialog, which has a
 * Continue of its own.
 */
const give = async (passphrase: string) => {
  fireEvent.click(await screen.findByRole("button", { name: "Continue" }));
  fireEvent.change(await screen.findByPlaceholderText(/^Write your Private Passphrase/), {
    target: { value: passphrase },
  });
  // Both buttons have the same name now, and the dialog's one is the last.
  fireEvent.click(screen.getAllByRole("button", { name: "Continue" }).at(-1)!);
};

it("skips all steps that a wallet doesn't need", async () => {
  await setUp({}).isHome();
});

it("asks for the passphrase when the accounts of a new wallet reject the stored one", async () => {
  const refused = [{ ...account(0, "default"), encrypted: false }];
  // A new wallet's known passphrase is tried without asking. The screen appears with the error
  // only because that attempt fails.
  const wallet = setUp({ balances: refused }, { isCreateNewWallet: true, passPhrase: "refused" });
  await screen.findByText("no such passphrase");
  screen.getByText("Migrate to per-account passphrases");
  await give("right");
  await wallet.isHome();
  // Proves the order: first the automatic attempt, then the one from the dialog.
  expect(wallet.setAccountPassphrase.mock.calls.map((args) => args[3])).toEqual(["refused", "right"]);
});

it("asks which accounts of a restored wallet belonged to the mixer", async () => {
  const wallet = setUp({ balances: [account(0, "default"), account(1), account(2)] }, { coinjoin: 5 });
  // The first checkbox belongs to account 1, as account 0 has none.
  fireEvent.click((await screen.findAllByLabelText("Set Mixed Account"))[0]!);
  // Account 1 changes its role here, which leaves the mixed one empty.
  fireEvent.click(screen.getAllByLabelText("Set Unmixed Account")[0]!);
  // one account can't have both roles
  expect(screen.getByRole<HTMLButtonElement>("button", { name: "Continue" }).disabled).toBe(true);
  // Index 1 is account 2, so the pair is now complete.
  fireEvent.click(screen.getAllByLabelText("Set Mixed Account")[1]!);
  fireEvent.click(screen.getByRole("button", { name: "Continue" }));
  await wallet.isHome();
  expect(wallet.config.values).toMatchObject({ mixedaccount: 2, changeaccount: 1 });
});

it("lets a restored wallet continue that does not have two accounts for a mixer", async () => {
  // Only account 1 can be chosen, which is one too few for Continue.
  const wallet = setUp({ balances: [account(0, "default"), account(1)] }, { coinjoin: 5 });
  fireEvent.click(await screen.findByRole("button", { name: "Skip" }));
  await wallet.isHome();
  expect(wallet.renameAccount).not.toHaveBeenCalled();
  expect(wallet.config.values).not.toHaveProperty("mixedaccount");
});

/**
 * One input makes the ticket manageable, and the absent feeStatus makes it count as unmanaged too,
 * so it triggers both ticket steps.
 */
const live = { txHash: "01", status: "live", txInputs: [{}], height: 1 };

// Each row changes one thing. A feeStatus of 0 is still defined, so the unmanaged step is skipped;
// two inputs or the status "voted" rule out both steps.
it.each([
  { ticket: live, steps: ["Process Managed Tickets", "Process Unmanaged Tickets"] },
  { ticket: { ...live, feeStatus: 0 }, steps: ["Process Managed Tickets"] },
  { ticket: { ...live, txInputs: [{}, {}] }, steps: [] },
  { ticket: { ...live, status: "voted" }, steps: [] },
  // a watching-only wallet has no passphrase
  { ticket: live, isWatchingOnly: true, steps: [] },
])("with the ticket $ticket, skips $steps", async ({ ticket, steps, isWatchingOnly }) => {
  const tickets = [ticket] as unknown as NormalizedStakeTransaction[];
  const stakeTransactions = TransactionIndex.empty<NormalizedStakeTransaction>().with(tickets);
  const selectedWallet = {
    label: "mine",
    network: "testnet",
    finished: true,
    value: { wallet: "mine", isWatchingOnly },
  };
  const wallet = setUp({ stakeTransactions }, { selectedWallet });
  // Skips exactly the expected steps. An unexpected one would wait for the user, and the check for
  // the home screen would then fail.
  for (const step of steps) {
    await screen.findByText(step);
    fireEvent.click(screen.getByRole("button", { name: "Skip" }));
  }
  await wallet.isHome();
});

/**
 * A function, so that the rejected promise is created only when the request is made and has a
 * handler by then.
 */
const fails = () => Promise.reject(new Error("no connection"));
/**
 * Never settles, so only the timeout of the check can end the wait.
 */
const neverAnswers = () => new Promise(() => {});

it.each([
  { request: "the VSP list fails", getAllVSPs: fails },
  { request: "the VSP list is never answered", getAllVSPs: neverAnswers },
  { request: "the mixed coins fails", getCoinjoinOutputs: fails },
  { request: "the mixed coins is never answered", getCoinjoinOutputs: neverAnswers },
])("continues to the home screen when the request for $request", async ({ getAllVSPs = fails, getCoinjoinOutputs }) => {
  // Only setTimeout is replaced, which drives the timeout of the checks.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const getAgendasResponse = { agendasList: [{ id: "change", description: "", choicesList: [] }] };
  // A choice is needed for this test: without votes, the last step returns before it asks for the
  // VSPs.
  const getVoteChoicesResponse = [{ agendaId: "change", choiceId: "yes" }];
  const wallet = setUp({ getAgendasResponse, getVoteChoicesResponse }, { getAllVSPs, getCoinjoinOutputs });
  // Two checks in a row can take 10,000 ms each, so 25,000 covers both. The async variant lets
  // promises settle between the timers, which is needed because the second timer starts only after
  // the first step has ended.
  await vi.advanceTimersByTimeAsync(25_000);
  // Waiting for the home screen relies on real timers again.
  vi.useRealTimers();
  await wallet.isHome();
  // Makes sure that the VSP request was really made and the step wasn't just skipped.
  expect(wallet.getAllVSPs).toHaveBeenCalled();
});
