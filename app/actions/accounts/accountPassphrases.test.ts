/*
 * Runs the passphrase commands twice over: the first test against a launched wallet whose daemon
 * can be told to refuse a call or lose an answer, the other two against a fake wallet with a few
 * handwritten calls. The first is one long story, and each step starts from the passphrases that
 * the step before left behind, so its steps can't be reordered or removed alone. It judges a
 * change by asking the daemon which passphrases it accepts and by the message shown to the user,
 * because the command doesn't reject when a change fails.
 */
import { expect, it, vi } from "vitest";
import { hasReason } from "#app/helpers/errors.ts";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { createHome, launch, PASSPHRASE } from "#test/page/launch.ts";
import { finalCloseWallet } from "../wallet/walletClosing.ts";
import { getNextAccountAttempt } from "./accountNames.ts";
import { changePassphraseAttempt, checkAllAccountsEncrypted, setAccountsPass } from "./accountPassphrases.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

it("changes the passphrases of the wallet and all accounts, or none", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const home = await createHome();
  try {
    const { store, wallet, ...page } = launch(home);
    await page.create("guarded");
    await page.openWallet();
    const { dispatch } = store;
    const service = store.getState().grpc.walletService!;
    /** The current passphrase of the wallet and of each account. */
    const passphrases = async () => {
      // Tries both passphrases and joins those that were accepted. Neither gives an empty string
      // and both give two names with a comma, so a comparison with a single passphrase also proves
      // that the other one is refused.
      const accepted = async (opens: (passphrase: string) => Promise<unknown>) => {
        const all = [PASSPHRASE, "new"].map((passphrase) =>
          opens(passphrase).then(
            () => [passphrase],
            () => [],
          ),
        );
        return (await Promise.all(all)).flat().join();
      };
      const accounts = store.getState().grpc.balances.filter(({ accountName }) => accountName !== "imported");
      return Promise.all([
        accepted((passphrase) => wallet.changePassphrase(service, passphrase, passphrase, true)),
        ...accounts.map(({ accountNumber }) =>
          accepted((passphrase) => wallet.unlockAccount(service, passphrase, accountNumber)),
        ),
      ]);
    };
    const notices = () => store.getState().snackbar.messages.map(({ message }) => "id" in message && message.id);

    await expect(dispatch(setAccountsPass("wrong"))).rejects.toSatisfy((error) => hasReason(error, "WRONG_PASSPHRASE"));
    expect(notices().filter((id) => id === "errors.wrongPassphrase")).toHaveLength(1);
    // The refused attempt must not have marked an account as encrypted.
    expect(dispatch(checkAllAccountsEncrypted())).toBe(false);
    await dispatch(setAccountsPass(PASSPHRASE));
    // Account "one" loses the answer to its creation, account "two" the answer to setting its
    // passphrase. Both attempts must still resolve with an account number.
    for (const [name, lost] of Object.entries({ one: "NextAccount", two: "SetAccountPassphrase" })) {
      await home.control.loseNextAnswer({ program: "vavidurid", call: lost });
      await expect(dispatch(getNextAccountAttempt(PASSPHRASE, name))).resolves.toMatchObject({
        getNextAccountResponse: { accountNumber: expect.any(Number) },
      });
    }
    expect(dispatch(checkAllAccountsEncrypted())).toBe(true);
    // Four entries: the wallet, "one", "two" and the account that existed before them. The
    // imported account is left out.
    expect(await passphrases()).toEqual(Array(4).fill(PASSPHRASE));

    // Clears the earlier messages, so that the whole list can be compared after the failed change.
    store.dispatch({ type: "SNACKBAR_DISMISS_MESSAGES", newMessages: [] });
    const setting = { program: "vavidurid", call: "SetAccountPassphrase" };
    // Only one call is refused. The undo uses the same call and gets through, so the wallet and
    // the accounts are back at the old passphrase and no message about differing passphrases
    // appears.
    await home.control.refuseNext(setting, "disk full");
    await dispatch(changePassphraseAttempt(PASSPHRASE, "new", true));
    expect(await passphrases()).toEqual(Array(4).fill(PASSPHRASE));
    expect(notices()).toEqual(["settings.errors.changePassphraseFailed"]);

    await dispatch(changePassphraseAttempt(PASSPHRASE, "new", true));
    expect(await passphrases()).toEqual(Array(4).fill("new"));
    expect(notices().at(-1)).toBe("settings.changePassphrase");

    // the daemon makes the changes, but its answers are lost
    let [from, to] = ["new", PASSPHRASE];
    // The first round goes from "new" to PASSPHRASE and the second back again, so the loop ends
    // with "new", from which the steps below continue.
    for (const call of ["ChangePassphrase", "SetAccountPassphrase"]) {
      await home.control.loseNextAnswer({ program: "vavidurid", call });
      await dispatch(changePassphraseAttempt(from, to, true));
      // The name of the call is part of the comparison only to show which round failed.
      expect([call, ...(await passphrases())]).toEqual([call, ...Array(4).fill(to)]);
      expect(notices().at(-1)).toBe("settings.changePassphrase");
      [from, to] = [to, from];
    }
    // With `isPrivate` false the accounts are not touched, so this covers the wallet's own step
    // alone.
    await home.control.loseNextAnswer({ program: "vavidurid", call: "ChangePassphrase" });
    await dispatch(changePassphraseAttempt("", "public", false));
    expect(notices().at(-1)).toBe("settings.changePassphrase");
    await wallet.changePassphrase(service, "public", "", false);

    // no earlier change was interrupted, so the old passphrase is simply wrong
    await dispatch(changePassphraseAttempt("mistyped", "new", true));
    // The wallet and the accounts refuse "mistyped" but already accept "new". As no account was
    // actually changed, `changeAccounts` throws the wallet's refusal instead of reporting success.
    expect(notices().at(-1)).toBe("errors.wrongPassphrase");

    // the application was killed after the first step of a change
    await wallet.changePassphrase(service, "new", PASSPHRASE, true);
    // The wallet has PASSPHRASE while the accounts still have "new", hence two different values.
    expect(new Set(await passphrases()).size).toBe(2);
    // Repeating the same change completes it: the wallet refuses "new" but already has PASSPHRASE,
    // and the accounts still accept "new" and move on.
    await dispatch(changePassphraseAttempt("new", PASSPHRASE, true));
    expect(await passphrases()).toEqual(Array(4).fill(PASSPHRASE));
  } finally {
    await home.remove();
  }
});

it("the wallet closes only when a passphrase change is complete", async () => {
  const steps: string[] = [];
  const slowly = (step: string) => async () => {
    // The delay gives a closing that doesn't wait the time to stop the daemon first. The step is
    // recorded after it, so the list shows when a change ended, not when it began.
    await new Promise((resolve) => setTimeout(resolve, 50));
    steps.push(step);
  };
  const { store } = openFakeWallet(
    {
      changePassphrase: async () => ({}),
      setAccountPassphrase: async () => {
        await slowly("account changed")();
        return {};
      },
      stopWallet: async () => {
        steps.push("daemon stopped");
        return true;
      },
    },
    { grpc: { balances: [testAccount(0, "default"), testAccount(1, "savings")] } },
  );
  // The change must be dispatched first and not awaited. It registers its hold on the wallet
  // before its first await, so the hold is in place when closing begins.
  const change = store.dispatch(changePassphraseAttempt("old", "new", true));
  await Promise.all([change, store.dispatch(finalCloseWallet())]);
  expect(steps).toEqual(["account changed", "account changed", "daemon stopped"]);
});

it("names what keeps another passphrase when a failed change cannot be undone", async () => {
  const { store } = openFakeWallet(
    {
      // The change from "old" works, but the undo, which starts from "new", fails.
      changePassphrase: async (_service, from) => {
        if (from === "new") throw new Error("disk full");
        return {};
      },
      setAccountPassphrase: async (_service, accountNumber, from) => {
        // Account 1 refuses the change itself, which triggers the undo. The other two accept the
        // new passphrase and then refuse to give it up.
        if (accountNumber === 1 || from === "new") throw new Error("disk full");
        return {};
      },
    },
    {
      grpc: {
        balances: [
          testAccount(0, "default"),
          testAccount(1, "savings"),
          { ...testAccount(2, "trips"), encrypted: false },
        ],
      },
    },
  );
  await store.dispatch(changePassphraseAttempt("old", "new", true));
  // "savings" is not named, because it never left the old passphrase. "trips" had none before, but
  // received the new one and couldn't be moved to the old.
  expect(store.getState().snackbar.messages).toMatchObject([
    { message: { id: "settings.errors.passphrasesDiffer" }, values: { originalError: "default, trips" } },
    { message: { id: "settings.errors.walletPassphraseDiffers" } },
    { message: { id: "settings.errors.changePassphraseFailed" } },
  ]);
  // "trips" counts as encrypted even though the change failed, since it now has a passphrase.
  expect(store.dispatch(checkAllAccountsEncrypted())).toBe(true);
});
