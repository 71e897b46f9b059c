// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { holdWalletOpen } from "#app/actions/core/walletChanges.ts";
import { createWallet } from "#app/actions/DaemonActions.ts";
import { closeWalletRequest } from "#app/actions/WalletLoaderActions.ts";
import type { Question } from "#app/constants/channels.ts";
import { encodeMnemonic } from "#app/helpers/mnemonic.ts";
import { eventually } from "#test/eventually.ts";
import { openSilentPort } from "#test/page/fullNode.ts";
import { createHome, type Home, launch, PASSPHRASE } from "#test/page/launch.ts";
import { openStartPage, press, type, typePassphrase } from "#test/page/startPage.tsx";

// Vitest moves this call above the imports, so the application's modules imported above get the
// test's bridge too.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let home: Home;
beforeEach(async () => {
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome();
});
// The page is unmounted first, so that no component is left when its home is removed.
afterEach(async () => {
  cleanup();
  await home.remove();
});

type Page = ReturnType<typeof openStartPage>;

/**
 * 64 hexadecimal digits, which are 32 bytes. One test enters them as they are, another as the
 * words that encode them.
 */
const SEED = "5a".repeat(32);

/** Enters the new wallet's name and returns its seed words. */
const beginNew = async (name: string) => {
  await press("Create a New Wallet");
  await type("Wallet Name", name);
  await press("Creating");
  // The button appears with the generated seed, so finding it also means that the words are there.
  const copy = await screen.findByRole("button", { name: "Copy seed words to clipboard" });
  // The button shares its parent with the cells of the words, which come first; the slice leaves
  // out the button and what follows the 33 cells.
  const cells = Array.from(copy.parentElement!.children).slice(0, 33);
  // Each cell's text begins with its number: "7.word" becomes "word".
  return cells.map(({ textContent }) => textContent.replace(/^\d+\./, ""));
};

/** Opens the synchronised wallet, and closes it again. */
const openAndClose = async (page: Page) => {
  // Needs a wallet whose "Open Wallet" button is shown or about to be. "Ask me later" puts off the
  // question about automatic opening, so the next start asks it again.
  await press("Open Wallet");
  await press("Ask me later");
  await page.arrives("/home");
  await page.store.dispatch(closeWalletRequest());
  page.unmount();
};

/**
 * Goes from the start page to a closed wallet that stays in the home, where the next page lists
 * it. No seed words are chosen here; the tests of a new seed do that.
 */
const createNew = async (page: Page, name: string) => {
  await beginNew(name);
  await press("Continue");
  await typePassphrase();
  await press("Create Wallet");
  await openAndClose(page);
};

/**
 * Stops at the form for the seed, or for the public key if the wallet is watching-only.
 */
const beginRestore = async (name: string) => {
  await press("Restore Existing Wallet");
  await type("Wallet Name", name);
  await press("Continue");
};

it("opens a new wallet, and opens it automatically the next time if that is enabled", async () => {
  await createNew(openStartPage(home), "mine");

  const second = openStartPage(home);
  // A pattern, because the button's name can go on after the wallet's, as with "Setup incomplete".
  await press(/^mine/);
  await press("Open Wallet");
  // Answers the question that "Ask me later" put off, and so enables the automatic opening.
  await press("Save");
  await second.arrives("/home");
  await second.store.dispatch(closeWalletRequest());
  second.unmount();

  const third = openStartPage(home);
  await press(/^mine/);
  // "Open Wallet" is not pressed this time, so arriving here proves that the choice was kept.
  await third.arrives("/home");
});

it("opens a wallet that synchronised while the page was mounted again", async () => {
  await createNew(openStartPage(home), "mine");
  const page = openStartPage(home);
  await press(/^mine/);
  // Drawing anew before this point would miss the case: the synchronisation has to be running
  // while the page is replaced.
  await waitFor(() => expect(page.store.getState().walletLoader.syncFetchHeadersAttempt).toBe(true));
  page.drawAnew();
  await openAndClose(page);
});

describe("restores a wallet", () => {
  it("from pasted words", async () => {
    const page = openStartPage(home);
    // Lines such as "1. word", as a user may have noted them. The numbers are no seed words, so
    // reading the text skips them.
    const list = (await encodeMnemonic(SEED)).map((word, index) => `${index + 1}. ${word}`).join("\n");
    await beginRestore("old");
    // The seventh cell instead of the first: a pasted seed fills all cells, whichever one receives
    // it.
    const entry = await screen.findByRole("combobox", { name: "7." });
    fireEvent.paste(entry, { clipboardData: { getData: () => list } });
    await screen.findByText(/make sure you also have a physical, written down copy/);
    await typePassphrase();
    await press("Create Wallet");
    await openAndClose(page);
    // A restored wallet may have used more accounts than the first one, so its configuration must
    // ask for their discovery.
    expect(home.configOf("old").discoveraccounts).toBe(true);
  });

  it("from hexadecimal", async () => {
    const page = openStartPage(home);
    await beginRestore("old");
    await press("hex");
    // The whole seed arrives in one change, as if pasted.
    fireEvent.change(await screen.findByRole("textbox", { name: "Confirm Seed Key" }), { target: { value: SEED } });
    await typePassphrase();
    await press("Create Wallet");
    await openAndClose(page);
  });

  it("from its extended public key, as watching-only", async () => {
    const first = openStartPage(home);
    await beginNew("mine");
    await press("Continue");
    await typePassphrase();
    await press("Create Wallet");
    await press("Open Wallet");
    // The key of account 0 is read through the wallet's own service, so this has to happen before
    // the wallet is closed.
    const { accExtendedPubKey } = await first.wallet.getAccountExtendedKey(
      first.store.getState().grpc.walletService!,
      0,
    );
    await press("Ask me later");
    await first.arrives("/home");
    await first.store.dispatch(closeWalletRequest());
    first.unmount();

    const page = openStartPage(home);
    await press("Restore Existing Wallet");
    await type("Wallet Name", "watching");
    await press("Advanced Options");
    fireEvent.click(screen.getByLabelText(/^Watch only/));
    await press("Continue");
    // Checked without waiting: the message has to be there as soon as the press is done.
    screen.getByText("This field is required");
    // One additional character makes the real key invalid; the next entry replaces it.
    await type("Master Pub Key:", `${accExtendedPubKey}x`);
    screen.getByText("Invalid Master Pubkey");
    await type("Master Pub Key:", accExtendedPubKey);
    await press("Continue");
    // Neither a seed nor a passphrase was entered, as the public key is enough for watching.
    await openAndClose(page);
    expect(home.configOf("watching").iswatchonly).toBe(true);
  });
});

describe("a new seed", () => {
  // Row n offers the choices for word n, so `words` has to be in the seed's order. Rows before
  // `from` stay as they are.
  const choose = (words: string[], from = 0) => {
    const rows = screen.getAllByRole("group");
    for (const [index, word] of words.entries()) {
      // The search is limited to the row, since another row could offer the same word and
      // `getByRole` fails on two matches.
      if (index >= from) fireEvent.click(within(rows[index]!).getByRole("button", { name: word }));
    }
  };
  const createButton = () => screen.getByRole<HTMLButtonElement>("button", { name: "Create Wallet" });

  it("creates a wallet only if the right words were chosen", async () => {
    openStartPage(home);
    const words = await beginNew("mine");
    await press("Continue");
    await typePassphrase();
    const rows = screen.getAllByRole("group");
    // Any choice of the first row that differs from the right word.
    const other = within(rows[0]!)
      .getAllByRole("button")
      .find(({ textContent }) => textContent !== words[0])!;
    fireEvent.click(other);
    expect(createButton().disabled).toBe(true);
    // Fills rows 1 to 32 correctly and leaves the wrong word in row 0. Now every row has an
    // answer, and the message about incorrect words can appear.
    choose(words, 1);
    await screen.findByText(/Some words from the seed are incorrect/);
    expect(createButton().disabled).toBe(true);
    // Choosing again in the same row replaces the wrong word, so a mistake doesn't force the user
    // to start over.
    fireEvent.click(within(rows[0]!).getByRole("button", { name: words[0] }));
    await eventually(() => expect(createButton().disabled).toBe(false));
    expect(screen.queryByText(/Some words from the seed are incorrect/)).toBeNull();
  });

  it("leaves no files behind when the user cancels or rejects the seed", async () => {
    const page = openStartPage(home);
    await beginNew("mine");
    await press("Cancel");
    await screen.findByRole("button", { name: "Restore Existing Wallet" });
    expect(home.wallets()).toEqual([]);

    // Plays a user who declines the dialog. The reply carries the question's id and is emitted in
    // a microtask, after this handler has returned.
    page.answers["fill-confirmation-dialog-contents"] = ({ id }: Question) =>
      queueMicrotask(() => page.emit("confirmation-webframe-reply", id, false));
    // The same name works again, because the cancelled attempt left no wallet behind.
    await beginNew("mine");
    await press("Continue");
    await typePassphrase();
    await press("Create Wallet");
    await screen.findByText("User rejected confirmation");
    await screen.findByRole("button", { name: "Restore Existing Wallet" });
    expect(home.wallets()).toEqual([]);
  });
});

describe("a wallet that asks for a passphrase", () => {
  it("is opened with its public passphrase, and can be cancelled while it asks", async () => {
    const first = openStartPage(home);
    await beginNew("guarded");
    await press("Continue");
    await typePassphrase();
    await press("Create Wallet");
    await screen.findByRole("button", { name: "Open Wallet" });
    // The last argument selects the public passphrase instead of the private one. From now on the
    // wallet can't be opened without it.
    await first.wallet.changePassphrase(first.store.getState().grpc.walletService!, "", "public", false);
    await openAndClose(first);

    const page = openStartPage(home);
    await press(/^guarded/);
    await type("Decrypt Wallet", "wrong");
    await press("Open Wallet");
    await screen.findByText("Wrong public passphrase inserted.");
    // Cancelling at the prompt has to lead back to the list, where the same wallet can be chosen
    // again.
    await press("Cancel Loading");
    await press(/^guarded/);
    await type("Decrypt Wallet", "wrong");
    await press("Open Wallet");
    await screen.findByText("Wrong public passphrase inserted.");
    // This time the right passphrase follows the wrong one directly, without cancelling in
    // between.
    await type("Decrypt Wallet", "public");
    await press("Open Wallet");
    // The field disappears once the passphrase is accepted; only then is it meaningful that the
    // old error is gone.
    await waitFor(() => expect(screen.queryByLabelText("Decrypt Wallet")).toBeNull());
    expect(screen.queryByText("Wrong public passphrase inserted.")).toBeNull();
    await openAndClose(page);
  });

  it("asks again after a wrong private passphrase", async () => {
    const first = openStartPage(home);
    await createNew(first, "mine");
    // With accounts still to be discovered, the next start has to ask for the private passphrase.
    first.wallet.getWalletCfg(true, "mine").set("discoveraccounts", false);
    const page = openStartPage(home);
    await press(/^mine/);
    await type("Private Passphrase", "wrong");
    await press("Continue");
    await screen.findByText("Wrong private passphrase entered.");
    // the step at which the synchronisation failed is no longer shown
    screen.getByText(/Type passphrase to discover accounts/);
    expect(screen.queryByText(/Time from last fetched header/)).toBeNull();
    await type("Private Passphrase", PASSPHRASE);
    await press("Continue");
    await openAndClose(page);
  });
});

it("tells that a cancelled wallet is closing until its daemon answers", async () => {
  const first = openStartPage(home);
  await createNew(first, "mine");
  first.wallet.getWalletCfg(true, "mine").set("discoveraccounts", false);
  openStartPage(home);
  await press(/^mine/);
  const step = await screen.findByText(/Type passphrase to discover accounts/);
  // Holds back the daemon's answer for three seconds, so that the closing step stays visible long
  // enough. This has to be set before the cancelling that triggers the call.
  await home.control.delayNext({ program: "vavidurid", call: "CloseWallet" }, 3000);
  await press("Cancel Loading");
  // The element found before is checked, so the step's text must change in place.
  await waitFor(() => expect(step.textContent).toBe("Close Wallet"));
  await screen.findByRole("button", { name: "Create a New Wallet" });
});

it("opens a wallet only after it has synchronised, also after one that did so while it was being cancelled", async () => {
  await createNew(openStartPage(home), "mine");
  const page = openStartPage(home);
  await press(/^mine/);
  await waitFor(() => expect(page.store.getState().walletLoader.syncFetchHeadersAttempt).toBe(true));
  // Takes the promise's `resolve` out of its executor, so that the test decides when the work
  // ends.
  let endWork = () => {};
  const work = new Promise<void>((resolve) => {
    endWork = resolve;
  });
  // The wallet can't close while this work is pending, so its synchronisation completes although
  // "Cancel Loading" was pressed.
  page.store.dispatch(holdWalletOpen(work));
  await press("Cancel Loading");
  await screen.findByRole("button", { name: "Open Wallet" });
  endWork();
  await screen.findByRole("button", { name: "Create a New Wallet" });

  // Lengthens the time between choosing the wallet and its synchronisation. A result left over
  // from the cancelled one would offer "Open Wallet" in this gap, and `synced` would not be true
  // below.
  await home.control.delayNext({ program: "vavidurid", call: "OpenWallet" }, 300);
  await press(/^mine/);
  await press("Open Wallet");
  expect(page.store.getState().walletLoader.synced).toBe(true);
});

it("can close a wallet at any step of its setup", async () => {
  const old = launch(home);
  // its accounts have no passphrases of their own yet
  await old.create("mine");
  await old.openWallet();
  await old.store.dispatch(closeWalletRequest());

  const page = openStartPage(home);
  // Stops at the migration of the passphrases, a step of the setup that comes after the
  // synchronisation.
  const open = async () => {
    await press(/^mine/);
    await press("Open Wallet");
    await press("Ask me later");
    await screen.findByText("Migrate to per-account passphrases");
  };
  await open();
  await press("Cancel Loading");
  await screen.findByRole("button", { name: "Create a New Wallet" });
  // Cancelling also ended the wallet's daemon, so the second `open` begins with a new one.
  expect(home.daemons.running()).toBeUndefined();
  await open();
  await press("Continue");
  await type("Private Passphrase", PASSPHRASE);
  // More than one button can be called "Continue" here; the last in the document is pressed.
  fireEvent.click(screen.getAllByRole("button", { name: "Continue" }).at(-1)!);
  await page.arrives("/home");
  await page.store.dispatch(closeWalletRequest());
});

it("completes a wallet whose creation was interrupted", async () => {
  const first = openStartPage(home);
  // The seed is shown but not confirmed yet, which leaves the wallet unfinished.
  await beginNew("mine");
  // the application exits
  first.unmount();
  await home.daemons.stopped();
  // A restarted application has no wallet selected, so the selection is cleared before the next
  // page opens.
  first.wallet.setSelectedWallet(null);
  const page = openStartPage(home);
  await press(/^mine.*Setup incomplete/);
  await press("Continue");
  await typePassphrase();
  await press("Create Wallet");
  await openAndClose(page);
});

it("asks for the public key of a wallet whose creation was interrupted before it had one", async () => {
  await createNew(openStartPage(home), "mine");
  // This finished wallet only serves to supply a valid public key.
  const first = openStartPage(home);
  await press(/^mine/);
  await screen.findByRole("button", { name: "Open Wallet" });
  const { walletService } = first.store.getState().grpc;
  const { accExtendedPubKey } = await first.wallet.getAccountExtendedKey(walletService!, 0);
  await first.store.dispatch(closeWalletRequest());
  first.unmount();

  const value = { wallet: "watching", isWatchingOnly: true };
  // Creates the unfinished wallet through the action, since the form would demand a key first. The
  // store still works after its page was unmounted.
  await first.store.dispatch(createWallet({ label: "watching", network: "testnet", finished: false, value }));
  // the application exits
  await home.daemons.stopped();
  first.wallet.setSelectedWallet(null);

  const page = openStartPage(home);
  await press(/^watching.*Setup incomplete/);
  await type("Master Pub Key:", accExtendedPubKey);
  await press("Continue");
  await openAndClose(page);
  expect(home.configOf("watching").iswatchonly).toBe(true);
});

it("connects to a remote full node, after a wrong one and one that never answers", async () => {
  await home.remove();
  // Replaces the home of `beforeEach`; because the variable is assigned, `afterEach` removes this
  // one. Without SPV and with the advanced start, the page asks for a full node.
  home = await createHome({ spv_mode: false, daemon_start_advanced: true });
  const remote = await home.node.start(true);
  const page = openStartPage(home);
  await type("RPC User", remote.rpc_user);
  await type("RPC Password", remote.rpc_pass);
  await type("RPC Cert Path", "/nowhere");
  await type("RPC Host", remote.rpc_host);
  await type("RPC Port", remote.rpc_port);
  await press("Use Remote Daemon");
  await screen.findByText(/rpc cert \/nowhere' does not exist/);
  // the other fields keep their values
  await type("RPC Cert Path", remote.rpc_cert);
  const silent = await openSilentPort();
  await type("RPC Port", silent.port);
  // Kept for comparison: neither the cancelled attempt nor the successful one after it may add a
  // notice.
  const notices = page.store.getState().snackbar.messages;
  await press("Use Remote Daemon");
  await press("Cancel Loading");
  await type("RPC Port", remote.rpc_port);
  // The cancelled attempt must not leave an error over the form.
  expect(screen.queryByRole("alert")).toBeNull();
  await press("Use Remote Daemon");
  expect(page.store.getState().snackbar.messages).toEqual(notices);
  silent.close();
  await beginNew("mine");
  await press("Continue");
  await typePassphrase();
  await press("Create Wallet");
  await press("Open Wallet");
  await press("Ask me later");
  await page.arrives("/home");
  await page.store.dispatch(closeWalletRequest());

  // a remote node that has exited can't be started from here
  page.drawAnew();
  await screen.findByRole("button", { name: /^mine/ });
  // The page still lists the wallet, so the lost node is noticed only when the wallet is chosen.
  await home.node.stop();
  await press(/^mine/);
  expect((await screen.findByRole("alert")).textContent).toContain("unable to connect to the full node");
  // The form is offered again, so that the user can enter another node.
  await screen.findByLabelText("RPC Port");
  expect(JSON.stringify(page.store.getState().snackbar.messages)).not.toContain("daemon.restarted");
});
