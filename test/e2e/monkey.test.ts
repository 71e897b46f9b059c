/**
 * Monkey test: random input on an open wallet, while blocks are mined, coins arrive, calls fail or hang, answers are lost
 * or malformed, streams are interrupted, and sometimes the daemon is killed. After every series of steps, the overview
 * must be reachable and show the wallet's balance according to the chain. React's warnings and uncaught errors fail the
 * test, too.
 *
 * A longer run starts with a Lightning channel, an order on the exchange and the mixer's accounts, so that it reaches
 * every screen, and prints which it reached; with every fourth seed, the wallet is on a Trezor. Another seed gives
 * another run:
 *
 *     MONKEY_STEPS=2000 MONKEY_SEED=7 npx vitest run --project e2e test/e2e/monkey.test.ts
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { ConsoleMessage, Frame, Locator } from "playwright-core";
import { beforeAll, it, onTestFinished } from "vitest";
import { EXTERNALREQUEST_CIVARA, EXTERNALREQUEST_DEX, STANDARD_EXTERNAL_REQUESTS } from "#app/constants/quelmont.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { localeOf } from "#app/i18n/locales/index.ts";
import { type Control, controlNetwork } from "#simnet/control/client.ts";
import { type Application, dataDirectoryOf, startApplication } from "#test/harness/application.ts";
import { busyWallet, openChannel, placeOrder, prepareMixer, press } from "#test/harness/busyWallet.ts";
import { readOwnCoins, significantDigits } from "#test/harness/chainCoins.ts";
import { hasExchange } from "#test/harness/exchange.ts";
import { createMonkey, EXCHANGE_PAGE, type Roll, seededRandom } from "#test/harness/monkey.ts";
import { lockExchangePort } from "#test/harness/ports.ts";
import { homeWith, homeWithWallet, openTab, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";
import { buildForDevelopers } from "../../scripts/build.mjs";

const STEPS = Number(process.env.MONKEY_STEPS ?? 80);
const SEED = Number(process.env.MONKEY_SEED ?? 1);
/** Whether the exchange runs, too. All tests share its port, so a short run does without it. */
const USES_ALL = STEPS > 100 && hasExchange;
/** The number of random steps before the test returns to the overview. */
const WALK_LENGTH = 40;
/** For the way back to the overview, which may include opening the wallet on a busy machine. */
const TIMEOUT_MS = 120_000;

/** Every fourth seed uses a wallet whose keys are on a Trezor. */
const HAS_TREZOR = USES_ALL && SEED % 4 === 0;
const allowedRequests = [...STANDARD_EXTERNAL_REQUESTS, EXTERNALREQUEST_CIVARA, EXTERNALREQUEST_DEX];

const THE_WAY_BACK = "the way back:";
const DEATH = "(the daemon dies)";

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Messages that the page may log: about requests that the user hasn't allowed, and about failures that the test causes.
 */
const expectedMessages = [
  /^Failed to load resource/,
  /^Unable to check latest quelmont release version/,
  /^A proposal's link was not opened: Error: Unsupported external URL/,
  // the bridge's messages appear in the page's console, too
  /^Error contacting remote stakepools api/,
  // Chromium takes the page's sandbox for that of an iframe
  /^An iframe which has both allow-scripts and allow-same-origin/,
  /^Left out \d+ malformed records/,
  /Unexpected answer from|out of order|Stream removed|UNAVAILABLE|ECONN|CANCELLED|code: 14|code: 2,/,
];

const killDaemon = async (home: string) => {
  const log = await readFile(join(dataDirectoryOf(home), "quelmont.log"), "utf8");
  const pid = Number([...log.matchAll(/vavidurid started with pid:(\d+)/g)].at(-1)?.[1]);
  // the daemon may have exited with its wallet, and its process id may be reused
  const command = await readFile(`/proc/${pid}/cmdline`, "utf8").catch(() => "");
  if (command.includes("vavidurid") && command.includes(home)) process.kill(pid, "SIGKILL");
};

const calls = {
  vavidurid:
    "Accounts Balance NextAddress NextAccount RenameAccount GetTransactions ConstructTransaction SignTransaction " +
    "PublishTransaction UnlockAccount LockAccount TicketPrice StakeInfo BestBlock ValidateAddress VoteChoices " +
    "UnspentOutputs Rescan GetTickets Ping SpvSync OpenWallet PurchaseTickets RunTicketBuyer RunAccountMixer VspFee",
  zerira:
    "UnlockWallet GetInfo WalletBalance ChannelBalance ListChannels PendingChannels AddInvoice ListInvoices " +
    "ListPayments DecodePayReq Payment DescribeGraph OpenChannel CloseChannel",
  services: "listing vspinfo ticketstatus inventory records details summaries balance agendas",
  tradec: "User Logout IsInitialized CreateWallet UpdateWallet",
};
/** A field of each service's answer, which is `null` at random. */
const answerFields = {
  listing: "0",
  vspinfo: "feepercentage",
  ticketstatus: "feetxstatus",
  inventory: "vetted",
  records: "records",
  details: "vote",
  summaries: "summaries",
  balance: "balance",
  agendas: "0",
};
const streams = {
  vavidurid:
    "SpvSync TransactionNotifications AccountNotifications GetTransactions Rescan RunTicketBuyer RunAccountMixer",
  // the last one is the daemon itself
  zerira: "SubscribeInvoices SubscribeChannelEvents SendPayment process",
};

/** Random events during the test; the first ones are more frequent. */
const happen = async (home: string, control: Control, roll: Roll): Promise<string> => {
  const kind = roll(43);
  const pick = <T>(from: readonly T[]) => from[roll(from.length)] as T;
  const program = pick(["vavidurid", "vavidurid", "vavidurid", "zerira", "services", "tradec"] as const);
  const call = pick(calls[program].split(" "));
  const streaming = program === "zerira" ? program : "vavidurid";
  const stream = pick(streams[streaming].split(" "));
  const delayMs = [300, 3000, 15_000][roll(3)]!;
  if (kind < 10) {
    await control.mine(1 + roll(3));
    return "(blocks are mined)";
  }
  if (kind < 18) {
    await control.pay(readOwnCoins(home, control).address, (1 + roll(500)) * (UNIT_DIVISOR / 100));
    return "(coins arrive)";
  }
  if (kind < 21) {
    await control.refuseNext({ program, call }, "out of order");
    return `(${call} will fail)`;
  }
  if (kind < 24) {
    await control.loseNextAnswer({ program, call });
    return `(the answer to ${call} will be lost)`;
  }
  if (kind < 32) {
    await control.delayNext({ program, call }, delayMs);
    return `(${call} will take ${delayMs} ms)`;
  }
  if (kind < 38) {
    await control.loseStream({ program: streaming, call: stream });
    return `(the stream ${stream} is lost)`;
  }
  if (kind === 38) {
    await control.detach();
    await control.mine(2);
    return "(a block is replaced)";
  }
  if (kind > 39) {
    const [service, field] = pick(Object.entries(answerFields));
    await control.changeNext({ program: "services", call: service }, { [field]: null });
    return `(${service} will answer null)`;
  }
  await killDaemon(home);
  return DEATH;
};

/** Cancels all orders on the exchange, which keep the wallet open. */
const cancelOrders = async () => {
  if (!USES_ALL || HAS_TREZOR) return;
  let cookie = "";
  const post = async (path: string, params: object = {}) => {
    const answer = await fetch(`${EXCHANGE_PAGE}${path}`, {
      method: "POST",
      headers: { cookie },
      body: JSON.stringify(params),
    });
    cookie = answer.headers.get("set-cookie")?.split(";")[0] ?? cookie;
    return answer.ok ? answer.text() : "{}";
  };
  await post("login", { pass: PASSPHRASE });
  const { orders = [] } = JSON.parse(await post("state"));
  for (const { id } of orders) await post("cancel", { id });
};

/** Buttons that lead back to the overview, in order of preference, by the ids of their texts. */
const waysBack = {
  "dex.openorders.confirmModal.goback": "Go back",
  "autoWalletLaunching.askMeLater": "Ask me later",
  "getstarted.openWallet": "Open Wallet",
  "getStarted.closeEditWallets": "Close",
  "tutorial.finishBtn": "Finish",
  "tutorial.skipBtn": "Skip",
  "getStarted.backBtn": "Cancel",
  "logs.goBack": "Go back",
  "logs.back": "Back",
  // from the set-up of a device, where nothing else leads back
  "createTrezorWallet.createAWallet": "Create a Wallet",
};

/** One step back towards the overview. `isDead` means that the wallet must be closed first. */
const goHome = async (quelmont: Application, page: Frame, isDead: boolean): Promise<string | undefined> => {
  const { desktop } = quelmont;
  const box = await desktop.box();
  if (box) {
    await desktop.answerBox({ button: box.buttons.includes("Cancel") ? "Cancel" : box.buttons[0]! });
    return "Cancel";
  }
  if (await desktop.viewPlace()) {
    await quelmont.answerConfirmation("Reject");
    return "Reject";
  }
  // the accounts, which are listed while the pointer rests on the total balance, can cover the menu's links
  await page.page().mouse.move(0, 0);
  const lang = await page.evaluate(() => document.documentElement.lang);
  const messages: Readonly<Record<string, string>> = localeOf(lang)?.messages ?? {};
  const button = (id: string, english: string) =>
    page.getByRole("button", { name: messages[id] || english, exact: true });
  const pressIfShown = async (found: Locator) => {
    const first = found.first();
    if (!(await first.isVisible()) || !(await first.isEnabled())) return false;
    return first.click({ timeout: 3000 }).then(
      () => true,
      () => false,
    );
  };

  const isAsked = (await page.getByRole("dialog").count()) > 0;
  if (!isAsked) {
    const settings = page.locator("a[href='/settings']");
    // in a narrow window, the link to the settings is only visible in the open menu
    if (isDead && (await settings.count()) === 0 && (await pressIfShown(page.getByRole("button", { name: "Logo" })))) {
      return "Logo";
    }
    if (isDead && (await pressIfShown(settings))) {
      await cancelOrders();
      await button("settings.closeWalletModalOk", "Close Wallet").click();
      const anyway = ["autobuyerRunning", "fee.error", "purchasing"].map((reason) => `tickets.${reason}`);
      const confirm = [...anyway, "tickets.mixer.running"]
        .map((reason) => button(`${reason}.confirmModal.closeAnyway`, "Close Anyway"))
        .reduce((all, one) => all.or(one), button("infoModal.btnConfirm", "Confirm"));
      await confirm.first().click();
      return "Close Wallet";
    }
    if (await pressIfShown(page.locator("nav a[href='/home']"))) return "Overview";
    if (await pressIfShown(page.getByRole("button", { name: /^mine/ }))) return "mine";
    // the wallet was closed before a new account had got its passphrase
    const migration = messages["getstarted.setAccountsPass.title"] || "Migrate to per-account passphrases";
    const isMissing = await page.getByText(migration).isVisible();
    if (isMissing && (await pressIfShown(button("process.settingPassAccts.button", "Continue")))) {
      const passphrase = page.getByRole("dialog").locator("input").first();
      await passphrase.fill(PASSPHRASE);
      await passphrase.press("Enter");
      return migration;
    }
  }
  for (const [id, english] of Object.entries(waysBack)) if (await pressIfShown(button(id, english))) return english;
  if (isAsked) await page.page().keyboard.press("Escape");
  return isAsked ? "Escape" : undefined;
};

/** A timeout, because Playwright may wait for ever for a page that was reloaded meanwhile. */
const answered = <T>(work: Promise<T>): Promise<T> => {
  const givingUp = pause(20_000).then(() => {
    throw new Error("The page doesn't answer");
  });
  return Promise.race([work, givingUp]);
};

/** Sets up the wallet "mine" with the simulated device. */
const createTrezorWallet = async (quelmont: Application) => {
  const page = await quelmont.walletPage();
  await press(page, "Setup a Trezor Wallet");
  await page.getByLabel("Wallet Name").fill("mine");
  await page.getByLabel("Wallet Name").press("Enter");
  await press(page, "Open Wallet");
  await press(page, "Ask me later");
  await openTab(page, "settings", "Trezor");
  return page;
};

/** Ignores errors about elements that disappeared with a reload. Whether the new page works is checked afterwards. */
const unlessReloaded = (error: Error) => {
  if (!/context was destroyed|detached|doesn't answer/.test(error.message)) throw error;
};

beforeAll(() => (USES_ALL ? lockExchangePort() : undefined), 900_000);

it(
  "monkey test: an open wallet survives random input",
  async () => {
    const settings = { allowed_external_requests: USES_ALL ? allowedRequests : [] };
    const home = await (HAS_TREZOR ? homeWith(settings) : homeWithWallet({ settings, wallet: await busyWallet() }));
    const env = USES_ALL ? {} : { QUELMONT_LIBTRADEC: "none" };
    const quelmont = await startApplication({ home, folder: await buildForDevelopers(), args: ["--spv"], env });
    const roll = seededRandom(SEED);
    const { steps, screens, step } = createMonkey(quelmont, roll);
    const faults: string[] = [];
    const window = (await quelmont.walletPage()).page();
    const noteError = (error: Error) => faults.push(`Uncaught: ${error.stack ?? error.message}`);
    const noteMessage = (message: ConsoleMessage) => {
      const isExpected = expectedMessages.some((expected) => expected.test(message.text()));
      if (["error", "warning"].includes(message.type()) && !isExpected) faults.push(message.text());
    };
    window.on("pageerror", noteError).on("console", noteMessage);
    // messages from the page's start
    (await window.pageErrors()).forEach(noteError);
    (await window.consoleMessages()).forEach(noteMessage);

    const page = await (HAS_TREZOR ? createTrezorWallet(quelmont) : openWallet(quelmont));
    const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
    onTestFinished(() => control.leave());
    await control.change({ blockSeconds: 0 });
    await control.mine(2);
    if (USES_ALL && !HAS_TREZOR) {
      await openChannel(page, control);
      await placeOrder(quelmont, page);
      await prepareMixer(quelmont, page, control);
    }

    /** Ends all failures that the test has caused, and returns to the overview from the current screen. */
    const settle = async () => {
      for (const id of control.network.chain.orders.keys()) await control.network.ask("finishOrder", id);
      // the page reported the daemon's exit, but random steps may have left that page since
      let isDead = steps.slice(steps.lastIndexOf(THE_WAY_BACK) + 1).includes(DEATH);
      steps.push(THE_WAY_BACK);
      let seen = "";
      for (const end = Date.now() + TIMEOUT_MS; Date.now() < end; ) {
        await quelmont.desktop.focus();
        const page = await quelmont.walletPage();
        const way = await answered(goHome(quelmont, page, isDead)).catch((error: Error) => `failed: ${error.message}`);
        if (way && way !== steps.at(-1)) steps.push(way);
        if (way === "Close Wallet" || way === "mine") isDead = false;
        await pause(300);
        const looking = page.evaluate(() => [
          document.querySelector("header")?.textContent ?? "",
          document.querySelector("main")?.textContent ?? "",
          Array.from(document.querySelectorAll("[aria-busy=true]"), (element) => element.textContent).join(),
        ]);
        const [balance, text, busy] = await answered(looking).catch((error: Error) => ["", error.message, ""]);
        const { atoms } = readOwnCoins(home, control);
        if (way === "Overview" && significantDigits(balance!) === significantDigits(String(atoms)) && !busy) return;
        seen = `the chain holds ${atoms} atoms, busy is "${busy}", and the page says "${text!.slice(0, 600)}"`;
      }
      throw new Error(`There is no way back to a right overview: ${seen}`);
    };

    try {
      for (let count = 1; count <= STEPS; count++) {
        if (roll(6) === 0) steps.push(await happen(home, control, roll));
        await answered(step()).catch(unlessReloaded);
        if (count % WALK_LENGTH === 0 || count === STEPS) await settle();
        if (faults.length > 0) throw new Error(faults.join("\n"));
      }
      await cancelOrders();
      await quelmont.stop();
    } catch (error) {
      const told = error instanceof Error ? error.message : String(error);
      throw new Error(`${told}\n\nSeed ${SEED}, the last steps:\n${steps.slice(-3 * WALK_LENGTH).join("\n")}`);
    } finally {
      if (USES_ALL) console.info(`Reached:\n${[...screens].sort().join("\n")}`);
    }
  },
  120_000 + STEPS * 3000,
);
