/** Sets up the exchange and trades, with the simulated client of the local network. */
import { once } from "node:events";
import { readdir, readFile, stat, symlink, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import { createServer as createSecureServer } from "node:https";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { setImmediate } from "node:timers/promises";
import type { Frame, Page } from "playwright-core";
import { beforeAll, describe, expect, it, onTestFinished } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { selfSigned } from "#simnet/daemon/certificates.ts";
import { Trader } from "#simnet/tradec/trader.ts";
import { eventually } from "#test/eventually.ts";
import { type Application, dataDirectoryOf, reloadBy, startApplication } from "#test/harness/application.ts";
import { hasExchange } from "#test/harness/exchange.ts";
import { freePort, lockExchangePort } from "#test/harness/ports.ts";
import { homeWithWallet, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";

// functions passed to `evaluate` run in the page, where these exist
declare const wallet: Bridge["wallet"];
declare const dex: Bridge["dex"];
declare const fs: Bridge["fs"];
declare const trezord: Bridge["trezord"];

/**
 * Besides unlocking the exchange in the dialogs and on its login page, this text is searched for
 * in the logs, so it has to be one that no log line contains by chance.
 */
const DEX_PASSPHRASE = "exchange passphrase";
const NEW_PASSPHRASE = "another horse";

/**
 * The match is exact because Playwright otherwise accepts parts of names and ignores case, and a
 * click fails as soon as two buttons match.
 */
const press = (page: Frame, name: string) => page.getByRole("button", { name, exact: true }).click();

const goToExchange = (page: Frame) => page.getByRole("link", { name: "DEX" }).click();

/** Fills the fields of a dialog and submits it. */
const answer = async (page: Frame, fields: Record<string, string>) => {
  // Labels are matched in full: when the passphrase is changed, "Private Passphrase" would
  // otherwise also match "New Private Passphrase", and filling would fail on two fields.
  for (const [label, text] of Object.entries(fields)) await page.getByLabel(label, { exact: true }).fill(text);
  await press(page, "Continue");
};

/** Enables the exchange, and continues to the page that asks for its passphrase. */
const enable = async (quelmont: Application) => {
  // The wallet is opened twice, since confirming leads back to where it has to be opened again.
  // The frame from the first call is returned and still serves after the second, so callers keep
  // one frame throughout.
  const page = await openWallet(quelmont);
  await goToExchange(page);
  await press(page, "Enable DEX");
  await press(page, "Confirm");
  await openWallet(quelmont);
  await goToExchange(page);
  return page;
};

const setPassphrase = async (page: Frame) => {
  await press(page, "Set DEX Passphrase");
  await answer(page, { "New Passphrase": DEX_PASSPHRASE, Confirm: DEX_PASSPHRASE });
};

/** Confirms the exchange's seed, and returns it. */
const confirmSeed = async (page: Frame) => {
  await press(page, "Click to reveal DEX Account Seed");
  // The anchors demand a text of exactly 64 lowercase hexadecimal digits and nothing else. Reading
  // it waits until the click has revealed the seed.
  const seed = await page.getByText(/^[\da-f]{64}$/).innerText();
  await press(page, "I have copied the DEX Account Seed");
  return seed;
};

/**
 * The passphrase can be replaced to provoke a refusal by the wallet; the one of the exchange stays
 * right, so that the error can only concern the first field.
 */
const connectWallet = async (page: Frame, passphrase = PASSPHRASE) => {
  await press(page, "Connect TAV Wallet");
  await answer(page, { "Private Passphrase": passphrase, "DEX Passphrase": DEX_PASSPHRASE });
};

const logIn = async (exchange: Page) => {
  await exchange.getByLabel("DEX password").fill(DEX_PASSPHRASE);
  await exchange.getByRole("button", { name: "Log in" }).click();
};

/**
 * The outcome depends on the account: without a balance the page answers "insufficient funds",
 * otherwise an open order to sell 1.5 TAV remains, which then keeps the application from closing.
 */
const placeOrder = async (exchange: Page) => {
  await exchange.getByLabel("Amount").fill("1.5");
  await exchange.getByLabel("Rate").fill("0.0003");
  await exchange.getByRole("button", { name: "Place order" }).click();
};

/**
 * This only asks for closing. The caller checks what follows, which is either the choice of a
 * wallet or, with open orders, the dialog that expectRefusal waits for.
 */
const closeWallet = async (page: Frame) => {
  await page.getByRole("link", { name: "settings" }).click();
  await press(page, "Close Wallet");
  await press(page, "Confirm");
};

/** Checks that the application stays open, and shows why. */
const expectRefusal = async (page: Frame) => {
  await page.getByText("DEX Open Orders").waitFor();
  // Leaving the dialog matters for the next check: if it stayed, a later call would find the old
  // text and pass without a new refusal.
  await press(page, "Go back");
};

/**
 * The logs lie in several folders, so the search is recursive and the texts are joined. A caller
 * learns that a line was written, but not in which file.
 */
const readLogs = async (home: string) => {
  const directory = dataDirectoryOf(home);
  const logs = (await readdir(directory, { recursive: true })).filter((name) => name.endsWith(".log"));
  return (await Promise.all(logs.map((name) => readFile(join(directory, name), "utf8")))).join("\n");
};

/**
 * Checks that the exchange's page can access neither the wallet nor other sites, and that its links open in the
 * system's browser.
 */
const expectIsolation = async (quelmont: Application, exchange: Page) => {
  expect(await exchange.evaluate("typeof wallet")).toBe("undefined");
  // its dialogs would take what the user types
  expect(await exchange.evaluate("typeof showSaveFilePicker")).toBe("undefined");
  expect(await exchange.evaluate("confirm('Continue?')")).toBe(false);
  // in the answer itself, also for a document that is fetched before it is shown
  const policy = () => fetch("/").then(({ headers }) => headers.get("Content-Security-Policy"));
  expect(await exchange.evaluate(policy)).toContain("sandbox");
  // Nothing has been clicked yet, so this link must be dropped. The same call after a click must
  // reach the system's browser, and comparing the whole list below shows that only the second did.
  // The void keeps evaluate from returning the window.
  await exchange.evaluate(() => void open("https://without.click.example/"));
  await exchange.mouse.click(1, 1);
  await exchange.evaluate(() => void open("https://help.example/"));
  await eventually(async () => expect(await quelmont.openedLinks()).toEqual(["https://help.example/"]));
  // The rejection becomes a string within the page, so evaluate itself succeeds. The message alone
  // proves little, as a host that doesn't exist gives the same one; hence the log must also name
  // the blocked request.
  expect(await exchange.evaluate(() => fetch("https://spy.example/").catch(String))).toContain("Failed to fetch");
  await eventually(async () =>
    expect(await readLogs(quelmont.home)).toContain("Blocking external request: GET https://spy.example/"),
  );
};

/** Checks that the exchange's page copies when the user clicks there, but can't exchange what he copies later. */
const expectCopying = async ({ desktop }: Application, exchange: Page) => {
  const copied = () => desktop.evaluate(({ clipboard }) => clipboard.readText());
  // Electron's executeJavaScript does not count as a user gesture by default, so whether the copy
  // works depends on a real click before it. The text is placed between double quotes and must not
  // contain any.
  const copyInPage = (text: string) =>
    desktop.evaluate(({ BrowserWindow }, text) => {
      const window = BrowserWindow.getAllWindows().find((window) => window.getTitle() === "Exchange");
      return window?.webContents.executeJavaScript(`navigator.clipboard.writeText("${text}")`);
    }, text);
  // A known other content comes first, so that finding "own" later proves that the page has copied
  // it.
  await desktop.evaluate(({ clipboard }) => clipboard.writeText("other"));
  await exchange.mouse.click(1, 1);
  await copyInPage("own");
  await expect.poll(copied).toBe("own");
  // There is no new click before this copy. The call itself must not reject, or the test would end
  // here; that it had no effect shows in the last look at the clipboard, which still holds "own".
  await copyInPage("evil");
  const late = exchange.evaluate(() => {
    // A clipboard item may take a promise as its content. This one is fulfilled after 100 ms, so
    // the page would begin copying now and supply the text later, when the user may have copied
    // something else.
    const text = new Promise<Blob>((resolve) => setTimeout(resolve, 100, new Blob(["evil"], { type: "text/plain" })));
    return navigator.clipboard.write([new ClipboardItem({ "text/plain": text })]).catch(String);
  });
  expect(await late).toContain("NotAllowedError");
  expect(await copied()).toBe("own");
  // with these it could copy late, or read what the user pastes
  const functions =
    "['execCommand' in document, 'files' in DataTransfer.prototype, 'getAsFile' in DataTransferItem.prototype]";
  expect(await exchange.evaluate(functions)).toEqual([false, false, false]);
};

/** Checks that a question ends when the user goes to the exchange's window, whose page could cover it after a click there. */
const expectEndOfQuestion = async (quelmont: Application) => {
  const page = await quelmont.walletPage();
  await quelmont.desktop.focus();
  // The answer is not awaited yet, because it comes only when the question ends. The question must
  // first be visible, and only then does the focus move to the other window; awaiting here would
  // block the test forever.
  const asking = page.evaluate(() => fs.confirmPath("/list.csv", "write").catch(String));
  await quelmont.question();
  await quelmont.desktop.evaluate(({ BrowserWindow }) =>
    BrowserWindow.getAllWindows()
      .find((window) => window.getTitle() === "Exchange")
      ?.focus(),
  );
  expect(await asking).toContain("User rejected confirmation");
};

/** Checks that no document of the exchange's page may show a video in a window of its own, over a question of the wallet. */
const expectNoVideoWindows = async ({ desktop }: Application, exchange: Page) => {
  expect(await exchange.evaluate("document.pictureInPictureEnabled")).toBe(false);
  // these documents would not have the policy
  const worker = exchange.evaluate("navigator.serviceWorker.register('/').catch(String)");
  expect(await worker).toContain("error occurred when fetching the script");
  // last, since Playwright's clicks would wait for the end of this navigation
  const isRefused = desktop.evaluate(({ BrowserWindow }) => {
    const page = BrowserWindow.getAllWindows().find((window) => window.getTitle() === "Exchange")?.webContents;
    // The script ends with 0 so that its result is a plain number. It is started without waiting,
    // and the listener below is added in the same turn, before the event can arrive.
    void page?.executeJavaScript("location = URL.createObjectURL(new Blob()); 0");
    // Listeners run in the order in which they were added, so this one runs after those that the
    // application registered before, and reads whether they have prevented the navigation.
    return new Promise((resolve) => page?.once("will-navigate", (event) => resolve(event.defaultPrevented)));
  });
  expect(await isRefused).toBe(true);
};

/** Checks that the keys of the menu act on the exchange's window, not on the wallet's. */
const useMenuKeys = async ({ desktop }: Application, exchange: Page) => {
  // The result maps each window's title to its state. Comparing the whole object below also shows
  // that there are exactly these two windows, and that F11 changed only one of them.
  const areFullScreen = () =>
    desktop.evaluate(({ BrowserWindow }) =>
      Object.fromEntries(BrowserWindow.getAllWindows().map((window) => [window.getTitle(), window.isFullScreen()])),
    );
  await desktop.press("Exchange", "F11");
  await expect.poll(areFullScreen).toEqual({ Exchange: true, [await desktop.title()]: false });
  // The page now objects to being closed, which would normally hold up a window. The key must
  // close it nevertheless.
  await exchange.evaluate("void (onbeforeunload = (event) => event.preventDefault())");
  await desktop.press("Exchange", "Control+W");
  await expect.poll(() => exchange.isClosed()).toBe(true);
};

describe.skipIf(!hasExchange)("the exchange", () => {
  // all tests use the same port for the exchange's page, possibly for minutes
  beforeAll(lockExchangePort, 900_000);

  it("does not keep a wallet from opening when another program uses its port", async () => {
    // With port 0 the system picks a free port, which is known only once the server listens. The
    // wallet's settings then name that port, so the exchange finds it taken as soon as the wallet
    // opens.
    const other = createServer().listen(0, "127.0.0.1");
    onTestFinished(() => void other.close());
    await once(other, "listening");
    const wallet = {
      enableddex: true,
      dexwallet_rpcuser: "user",
      dexwallet_rpcpass: "password",
      dexwallet_host: `127.0.0.1:${(other.address() as AddressInfo).port}`,
    };
    const page = await openWallet(await startApplication({ home: await homeWithWallet({ wallet }) }));
    await goToExchange(page);
    await page.getByText("Another program uses the port").waitFor();
  });

  it("is set up with an account of its own, and does not delay closing without orders", async () => {
    const quelmont = await startApplication({ home: await homeWithWallet() });
    const page = await enable(quelmont);
    const control = await controlNetwork({ directory: join(quelmont.home, ".quelmont-simnet") });
    onTestFinished(() => control.leave());
    // the client does its work, but its answers are lost
    await control.loseNextAnswer({ program: "tradec", call: "Init" });
    await setPassphrase(page);
    const seed = await confirmSeed(page);

    await press(page, "Create DEX Account");
    await answer(page, { "New Account Name": "trading", "Private Passphrase": PASSPHRASE });
    await connectWallet(page, "wrong");
    await page.getByText("Wrong private passphrase entered.").waitFor();
    // This is set only after the attempt with the wrong passphrase, which might otherwise use it
    // up. The attempt that follows must succeed although the client's answer to it is lost.
    await control.loseNextAnswer({ program: "tradec", call: "CreateWallet" });
    await connectWallet(page);

    await press(page, "Launch DEX Window");
    // This check ends by closing the exchange's window, so the window is launched again afterwards
    // and fetched anew for the remaining checks.
    await useMenuKeys(quelmont, await quelmont.exchangeWindow());
    await press(page, "Launch DEX Window");
    const exchange = await quelmont.exchangeWindow();
    await expectIsolation(quelmont, exchange);
    await expectCopying(quelmont, exchange);
    await expectEndOfQuestion(quelmont);
    await logIn(exchange);
    // The new account is empty, so the order fails and none stays open. That is the condition for
    // closing the wallet below without a refusal.
    await exchange.getByText("Balance 0 TAV").waitFor();
    await placeOrder(exchange);
    await exchange.getByText("insufficient funds").waitFor();

    await closeWallet(page);
    await page.getByText("Choose The Wallet To Access").waitFor();
    await expect.poll(() => exchange.isClosed()).toBe(true);
    const settings = JSON.parse(
      await readFile(join(dataDirectoryOf(quelmont.home), "wallets/testnet/mine/config.json"), "utf8"),
    );
    expect(settings).toMatchObject({
      enableddex: true,
      dex_account: "trading",
      confirm_dex_seed: true,
      dex_ready: true,
    });
    const logs = await readLogs(quelmont.home);
    // This line must be present before the absence of secrets means anything, since empty or
    // unread logs would pass the loop below as well.
    expect(logs).toContain("[INF] CORE: connected to the wallet's account trading");
    // Two of the secrets are known beforehand; the seed was read from the page, and the RPC
    // password comes from the settings file that the application wrote.
    for (const secret of [DEX_PASSPHRASE, PASSPHRASE, seed, settings.dexwallet_rpcpass]) {
      expect(logs).not.toContain(secret);
    }
  });

  it("keeps wallet and application open while there is an order, also after a restart", async () => {
    // The settings already enable the exchange and allow its requests, so this test skips the
    // dialogs that enable it and begins with recovering a seed.
    const home = await homeWithWallet({
      settings: { allowed_external_requests: ["EXTERNALREQUEST_DEX"] },
      wallet: {
        enableddex: true,
        dexwallet_rpcuser: "user",
        dexwallet_rpcpass: "password",
        dexwallet_host: `127.0.0.1:${await freePort()}`,
      },
    });
    const first = await startApplication({ home, usesNpm: true, hasTerminal: true });
    const firstPage = await openWallet(first);
    await goToExchange(firstPage);
    // Sixteen digits four times make the 64 that confirmSeed looks for. The seed shown afterwards
    // must be this one, not one newly created.
    const seed = "0123456789abcdef".repeat(4);
    await firstPage.getByText("I already have a DEX seed to recover.").click();
    await firstPage.getByRole("textbox", { name: "DEX Seed" }).fill(seed);
    await setPassphrase(firstPage);
    expect(await confirmSeed(firstPage)).toBe(seed);
    await firstPage.getByText("Select account", { exact: true }).click();
    await firstPage.getByRole("option", { name: "default" }).click();
    await press(firstPage, "Select an existing account");
    await connectWallet(firstPage);
    await press(firstPage, "Launch DEX Window");
    const firstExchange = await first.exchangeWindow();
    await logIn(firstExchange);
    await placeOrder(firstExchange);
    await firstExchange.getByText("Sell 1.5 TAV").waitFor();
    await first.closeWindow();
    await expectRefusal(firstPage);

    const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
    onTestFinished(() => control.leave());
    // Shutting down now takes two seconds longer, so an application that exited without waiting
    // for its client would leave a process behind, or a log without the line "shut down".
    await control.delayNext({ program: "tradec", call: "shutdown" }, 2000);
    // Ctrl+C interrupts every process in the terminal, and some of them pass the signal on to others
    first.process.stdin?.write("\x03");
    await first.exited;
    await first.checkNothingLeft();
    expect(await readLogs(home)).toContain("[INF] CORE: shut down");

    // The second start uses the same home, and so finds the order that the first one left.
    const quelmont = await startApplication({ home });
    const page = await openWallet(quelmont);
    await goToExchange(page);
    // before the client has started, it has no active orders
    await page.getByRole("button", { name: "Launch DEX Window" }).waitFor();
    await closeWallet(page);
    await expectRefusal(page);
    // Reloading discards whatever the page itself remembers. The refusal that follows must
    // therefore come without help from the page's earlier state.
    await reloadBy(page, () => quelmont.chooseMenu("View", "Reload UI"));
    await quelmont.closeWindow();
    await expectRefusal(page);

    // After the reload the wallet has to be opened again. The order is still open while the
    // passphrase changes, which is why the dialog is also given the passphrase of the exchange.
    await press(page, "Open Wallet");
    await press(page, "Ask me later");
    await page.getByRole("link", { name: "settings" }).click();
    await page.getByRole("tab", { name: "Privacy and Security" }).click();
    await press(page, "Update Private Passphrase");
    await answer(page, {
      "Private Passphrase": PASSPHRASE,
      "New Private Passphrase": NEW_PASSPHRASE,
      Confirm: NEW_PASSPHRASE,
      "DEX App Passsword": DEX_PASSPHRASE,
    });
    await page.getByText("Successfully changed private passphrase.").waitFor();

    await goToExchange(page);
    await press(page, "Launch DEX Window");
    const exchange = await quelmont.exchangeWindow();
    await logIn(exchange);
    // The open order reserves its amount: 498.5 available and 1.5 in the order make 500. Once it
    // is cancelled, closing the window must end the application with code 0 instead of another
    // refusal.
    await exchange.getByText("available 498.5 TAV").waitFor();
    await exchange.getByRole("button", { name: "Cancel" }).click();
    await exchange.getByText("There are no open orders.").waitFor();
    await quelmont.closeWindow();
    expect((await quelmont.exited).code).toBe(0);
  });

  it("a login that it has not answered reaches no other program when it stops", async () => {
    const home = await homeWithWallet({ settings: { allowed_external_requests: ["EXTERNALREQUEST_DEX"] } });
    const { certificate, key } = await selfSigned("daemon");
    const rpccert = join(home, "daemon.cert");
    await writeFile(rpccert, certificate);
    let isSilent = false;
    const daemon = createSecureServer({ cert: certificate, key }, (_request, response) => {
      // The daemon answers while the wallet is being registered. Once isSilent is set, it accepts
      // requests but leaves them open, which holds the later login in an unfinished state.
      if (!isSilent) response.end("{}");
    });
    onTestFinished(() => {
      // Requests without an answer keep their connections open, and the server would not finish
      // closing before they end, so they are cut first.
      daemon.closeAllConnections();
      daemon.close();
    });
    await once(daemon.listen(0, "127.0.0.1"), "listening");
    const rpclisten = `127.0.0.1:${(daemon.address() as AddressInfo).port}`;
    // The account is written straight into the database of the wallet "mine", before the
    // application starts. The application then finds an exchange that is already set up and needs
    // only a login.
    const trader = new Trader(join(dataDirectoryOf(home), "wallets/testnet/mine/tradec/dex.db"));
    trader.initialize(DEX_PASSPHRASE);
    const account = { account: "default", username: "user", password: "password", pass: PASSPHRASE };
    await trader.register(DEX_PASSPHRASE, { ...account, rpclisten, rpccert });
    isSilent = true;

    const quelmont = await startApplication({ home });
    const page = await quelmont.walletPage();
    await page.evaluate(async () => {
      await dex.start(wallet.getWalletPath(true, "mine"), true, "en");
      await dex.launchWindow("127.0.0.1:5760");
    });
    const exchange = await quelmont.exchangeWindow();
    // The listener is added before the login, as the request could otherwise arrive unnoticed. Its
    // arrival proves that the login is under way and waits for the daemon.
    const asked = once(daemon, "request");
    await logIn(exchange);
    await asked;
    const requests: unknown[] = [];
    const program = createServer((request, response) => {
      requests.push(request.url);
      response.end();
    });
    onTestFinished(() => void program.close());
    // Stopping is not awaited here, because the other program has to take the port at the very
    // moment the exchange gives it up.
    const stopped = page.evaluate(() => dex.stop());
    // While the port is in use, listening emits an error, which makes once reject and yields
    // undefined. Success yields an array, which counts as true even when empty, so the loop below
    // ends. Each pass lets other events run before the next attempt.
    const takePort = () => once(program.listen(5760, "127.0.0.1"), "listening").catch(() => undefined);
    while (!(await takePort())) await setImmediate();
    await stopped;
    await quelmont.stop();
    // If the page sent its login again after losing the connection, the request would reach the
    // new program and be listed here.
    expect(requests).toEqual([]);
  });

  it("does not keep the application from exiting when its library never answers", async () => {
    const home = await homeWithWallet();
    const network = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
    onTestFinished(() => network.leave());
    // Without recording, the list of calls below could not show that the library has received the
    // call.
    await network.change({ recording: true });
    // The delay is one hour, far longer than the test, so in effect the answer never comes. It is
    // set before the application starts.
    await network.delayNext({ program: "tradec", call: "User" }, 3_600_000);
    const quelmont = await startApplication({ home });
    const page = await quelmont.walletPage();
    await page.evaluate("dex.start(wallet.getWalletPath(true, 'mine'), true, 'en')");
    // The void makes evaluate return at once instead of waiting for the answer. The poll that
    // follows ensures that the call has reached the library before the signal is sent.
    await page.evaluate("void dex.user()");
    await expect.poll(() => network.calls().some(({ call }) => call === "User")).toBe(true);
    quelmont.process.kill("SIGTERM");
    // Code 0 without a signal means that the application handled SIGTERM and exited by itself, and
    // was not killed by it.
    expect(await quelmont.exited).toEqual({ code: 0, signal: null });
  });

  it("the exchange's window shows no other program on its port, and keeps nothing for the next one", async () => {
    const home = await homeWithWallet({ settings: { allowed_external_requests: ["EXTERNALREQUEST_DEX"] } });
    const quelmont = await startApplication({ home });
    const page = await quelmont.walletPage();
    const launch = async () => {
      await page.evaluate(() => dex.launchWindow("127.0.0.1:5760"));
      const exchange = await quelmont.exchangeWindow();
      await exchange.getByRole("button", { name: "Log in" }).waitFor();
      return exchange;
    };

    const program = createServer((_request, response) => response.end("a foreign program"));
    await once(program.listen(5760, "127.0.0.1"), "listening");
    // The exchange has not been started, so only the foreign program answers at this port. Its
    // page must be blocked rather than shown.
    await expect(launch()).rejects.toThrow("ERR_BLOCKED_BY_CLIENT");
    program.closeAllConnections();
    // The port has to be free again before the exchange starts, since its own page is served
    // there.
    await once(program.close(), "close");

    await page.evaluate(() => dex.start(wallet.getWalletPath(true, "mine"), true, "en"));
    const first = await launch();
    // Both windows load the same address and would thus share their storage. The value must be
    // gone in the second one, launched next.
    await first.evaluate(() => localStorage.setItem("left", "behind"));
    const exchange = await launch();
    expect(await exchange.evaluate(() => localStorage.length)).toBe(0);
    // refused without ending the application
    const devices = exchange.evaluate("navigator.usb.requestDevice({ filters: [] }).catch(String)");
    expect(await devices).toContain("NotFoundError");

    await page.evaluate(async () => {
      await wallet.allowExternalRequest("EXTERNALREQUEST_TREZOR_BRIDGE");
      await trezord.start();
    });
    // Either outcome becomes a string, so evaluate never rejects. With "no-cors" a request that
    // gets through succeeds; without it, a missing CORS header would give the same "Failed to
    // fetch" although the bridge had been reached.
    const ask = (address: string) =>
      fetch(`${address}/enumerate`, { method: "POST", mode: "no-cors" }).then(String, String);
    expect(await exchange.evaluate(ask, quelmont.trezorBridge)).toContain("Failed to fetch");
    await expectNoVideoWindows(quelmont, exchange);
  });

  /** Opens the exchange's window without an account there. */
  const openPage = async () => {
    const home = await homeWithWallet({ settings: { allowed_external_requests: ["EXTERNALREQUEST_DEX"] } });
    const quelmont = await startApplication({ home });
    const page = await quelmont.walletPage();
    await page.evaluate(async () => {
      await dex.start(wallet.getWalletPath(true, "mine"), true, "en");
      await dex.launchWindow("127.0.0.1:5760");
    });
    const exchange = await quelmont.exchangeWindow();
    await exchange.getByRole("button", { name: "Log in" }).waitFor();
    return { home, quelmont, exchange };
  };

  it("its page reads a file that the user has chosen in the application's own dialog, and no other through a link", async () => {
    const { home, quelmont, exchange } = await openPage();
    const file = join(home, "exchange.cert");
    await writeFile(file, "a certificate");
    // Electron takes such a name for that of an archive
    const link = join(home, "account.asar");
    await symlink(file, link);
    // The promise is kept and awaited only at the end, since it is fulfilled after the dialog and
    // the question have been answered.
    const content = exchange.evaluate(
      () =>
        new Promise((resolve) => {
          const input = document.createElement("input");
          input.type = "file";
          input.onchange = () => resolve(input.files?.[0].text());
          input.click();
        }),
    );
    expect(await quelmont.readBox()).toBe("");
    await quelmont.chooseFile(link);
    // The user chose the link, but the question names the file it leads to, so he agrees to what
    // is really read.
    expect(await quelmont.answerBox("Yes")).toBe(`Read the file ${file}?`);
    expect(await content).toBe("a certificate");
  });

  it("its page can close its window, but not pass on the keyboard to another program", async () => {
    const { quelmont } = await openPage();
    const next = quelmont.desktop.evaluate(async ({ BrowserWindow }) => {
      const [exchange, wallet] = ["Exchange", "Quelmont"].map((title) =>
        BrowserWindow.getAllWindows().find((window) => window.getTitle().startsWith(title)),
      );
      exchange?.focus();
      // Focus arrives with a delay, so it is checked every 50 ms. Only a window that has the
      // keyboard can pass it on when it closes.
      while (!exchange?.isFocused()) await new Promise((resolve) => setTimeout(resolve, 50));
      return new Promise((resolve) => {
        // The wallet's focus method is replaced by one that reports the call. Whichever happens
        // first decides: focusing the wallet gives "the wallet", whereas closing before that
        // leaves the choice of the next window to the system.
        Object.assign(wallet ?? {}, { focus: () => resolve("the wallet") });
        exchange.once("closed", () => resolve("any program"));
        void exchange.webContents.executeJavaScript("close()");
      });
    });
    expect(await next).toBe("the wallet");
  });

  it("its page can open no list over the wallet, and no frame with a process of its own", async () => {
    const { quelmont } = await openPage();
    // a mouse wheel closes those that are open
    const event = await quelmont.desktop.evaluate(({ BrowserWindow }) => {
      const windows = BrowserWindow.getAllWindows();
      const page = windows.find((one) => one.getTitle() === "Exchange")?.webContents;
      return new Promise((resolve) => {
        // The replaced method reports the type of the first input event sent to the page. Focusing
        // the other window must be what triggers it.
        Object.assign(page ?? {}, { sendInputEvent: ({ type }: { type: string }) => resolve(type) });
        windows.find((one) => one.getTitle() !== "Exchange")?.focus();
      });
    });
    expect(event).toBe("mouseWheel");

    // such a frame could open Chromium's own file dialog; Playwright loses the page when frames are added
    const addFrames = `
      const sandbox = document.body.appendChild(document.createElement("iframe"));
      sandbox.sandbox.add("allow-scripts");
      sandbox.srcdoc = \`<script>
        const inner = document.createElement("iframe");
        inner.src = URL.createObjectURL(new Blob(["<input type=file>"], { type: "text/html" }));
        document.documentElement.append(inner);
      </script>\`;`;
    const isRefused = await quelmont.desktop.evaluate(({ BrowserWindow }, code) => {
      const page = BrowserWindow.getAllWindows().find((one) => one.getTitle() === "Exchange")?.webContents;
      void page?.executeJavaScript(code);
      return new Promise((resolve) => {
        page?.on("will-frame-navigate", ({ url, defaultPrevented }) => {
          // Other frames may navigate too, so only the address of the inner frame, a blob,
          // decides. Its state is read after the listeners added earlier have run.
          if (url.startsWith("blob:")) resolve(defaultPrevented);
        });
      });
    }, addFrames);
    expect(isRefused).toBe(true);
  });

  it("its page's downloads are saved where the user wants, and replace a file only after a question", async () => {
    const { home, quelmont, exchange } = await openPage();
    // The file consists of a short text and the given number of zero bytes. With the default of 0
    // it is just the text, for instance "content of later.csv".
    const download = (name: string, bytes = 0) =>
      exchange.evaluate(
        ([name, bytes]) => {
          const link = document.createElement("a");
          link.href = URL.createObjectURL(new Blob([`content of ${name}`, new Uint8Array(bytes)]));
          link.download = name;
          link.click();
        },
        [name, bytes] as const,
      );
    const file = join(home, "backup.zip");
    // The mode lets others read the old file. After the replacement it must be 0o600, which
    // writing into the existing file would not bring about.
    await writeFile(file, "old", { mode: 0o644 });

    /** The page could open a list over a dialog, unless it is covered itself. */
    const countCovers = () =>
      quelmont.desktop.evaluate(({ BrowserWindow }) => {
        const window = BrowserWindow.getAllWindows().find((one) => one.getTitle() === "Exchange");
        return window?.contentView.children.length;
      });

    await download("../.orders.csv");
    await download("refused while the user is asked");
    // The suggested path stays within the home folder: "../.orders.csv" becomes "_.orders.csv",
    // with neither a parent folder nor a leading dot.
    expect(await quelmont.readBox()).toBe(join(home, "_.orders.csv"));
    expect(await countCovers()).toBe(1);
    await quelmont.chooseFile(file);
    expect(await quelmont.answerBox("Cancel")).toBe(`Overwrite contents of file ${file}?`);
    await expect.poll(countCovers).toBe(0);
    await download("later.csv");
    expect(await quelmont.readBox()).toBe(join(home, "later.csv"));
    expect(await readFile(file, "utf8")).toBe("old");
    await quelmont.chooseFile(file);
    await quelmont.answerBox("Yes");
    await expect.poll(() => readFile(file, "utf8")).toBe("content of later.csv");
    expect((await stat(file)).mode & 0o777).toBe(0o600);

    await quelmont.desktop.evaluate(({ BrowserWindow }) => {
      const window = BrowserWindow.getAllWindows().find((one) => one.getTitle() === "Exchange");
      // The window is destroyed as soon as a download begins, but only in a later turn, so that
      // the other listeners can handle the event first.
      window?.webContents.session.once("will-download", () => setTimeout(() => window.destroy()));
    });
    // Fifty million bytes keep the download busy while its window disappears. The call may fail
    // because its page is gone, which is expected here.
    await download("unfinished", 50_000_000).catch(() => {});
    await expect.poll(() => exchange.isClosed()).toBe(true);
    // Chromium removes the unfinished file a moment later
    const left = async () => (await readdir(home)).filter((name) => /csv|refused|unfinished|Chromium/.test(name));
    await expect.poll(left).toEqual([]);
    // fails if a temporary file is left
    await quelmont.stop();
  });
});
