/**
 * Random use of one wallet: payments, tickets, mixing and Lightning, while answers are lost, calls fail or take long, and
 * daemons stop. Afterwards the chain must show exactly what the page has reported, the balances must be those of the
 * chain, and no account may be unlocked that nothing needs.
 *
 * More runs, or a single one again:
 *
 *     RANDOM_RUNS=20 npx vitest run --project unit randomUse
 *     RANDOM_SEED=7 npx vitest run --project unit randomUse
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { UNIT_DIVISOR as COIN } from "#app/constants/tavrel.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import * as selectors from "#app/selectors/index.ts";
import { addressScript } from "#simnet/chain/build.ts";
import { ChannelBalances } from "#simnet/zerira/channelBalances.ts";
import { decodeRequest } from "#simnet/zerira/paymentRequest.ts";
import { PEERS } from "#simnet/zerira/peers.ts";
import { eventually } from "#test/eventually.ts";
import { readOwnCoins } from "#test/harness/chainCoins.ts";
import { type Roll, seededRandom } from "#test/harness/monkey.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE, pause } from "#test/page/launch.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import * as accountMixer from "../AccountMixerActions.ts";
import * as control from "../ControlActions.ts";
import * as lightning from "../LNActions.ts";
import { closeWalletRequest } from "./walletClosing.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const FIRST = Number(process.env.RANDOM_SEED ?? 1);
const RUNS = Number(process.env.RANDOM_RUNS ?? (process.env.RANDOM_SEED ? 1 : 2));
const STEPS = 12;
const STRANGER = "TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd";
const VSP = { host: "vsp.example.org", pubkey: "key" };

let home: Home;
let page: Launched;
const state = () => page.store.getState();

beforeEach(shortenPauses);
beforeAll(async () => {
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome();
  page = launch(home);
  await page.create("mine");
  await page.openWallet();
  const { dispatch } = page.store;
  await dispatch(control.setAccountsPass(PASSPHRASE));
  await home.control.mine(2);
  await dispatch(accountMixer.createNeededAccounts(PASSPHRASE, "mixed", "unmixed"));
  await dispatch(lightning.startZerira(PASSPHRASE, false, lightning.CREATE_LN_ACCOUNT));
  await home.control.pay(await page.ln.newAddress(state().ln.client!), 500 * COIN);
  const { mixedAccount, changeAccount } = state().walletLoader;
  for (const account of [mixedAccount, mixedAccount, mixedAccount, changeAccount]) {
    const { address } = await page.wallet.getNextAddress(state().grpc.walletService!, account!);
    await home.control.pay(address, 1000 * COIN);
  }
  await home.control.mine();
  await dispatch(lightning.openChannel(PEERS[0]!.key, 10 * COIN, COIN));
  await home.control.mine(3);
  await eventually(() => expect(state().ln.channels).toMatchObject([{ active: true }]));
});
afterAll(() => home.remove());

/** The number of payments of this amount to the stranger in the chain, mined or not. */
const countPayments = (atoms: number): number => {
  const { chain, params } = home.control.network;
  const script = rawToHex(addressScript(STRANGER, params));
  return [...chain.transactions.values()]
    .flatMap(({ raw }) => decodeRawTransaction(raw).outputs)
    .filter((output) => output.value === atoms && rawToHex(output.script) === script).length;
};

const calls = {
  vavidurid:
    "Accounts Balance NextAddress NextAccount SetAccountPassphrase GetTransactions ConstructTransaction SignTransaction " +
    "PublishTransaction UnlockAccount LockAccount ChangePassphrase UnspentOutputs GetTickets PurchaseTickets VspFee " +
    "GetTransaction GetTrackedVSPTickets RunAccountMixer ValidateAddress DecodeRawTransaction",
  zerira:
    "WalletBalance ChannelBalance ListChannels PendingChannels ListPayments DecodePayReq Payment SendPayment SendCoins " +
    "OpenChannel CloseChannel NewAddress GetTransactions",
};

/** Disturbs the next call of a random kind, or stops a daemon. */
const disturb = async (roll: Roll): Promise<string> => {
  const program = roll(3) ? "vavidurid" : "zerira";
  const names = calls[program].split(" ");
  const call = names[roll(names.length)]!;
  const target = { program, call };
  switch (roll(8)) {
    case 0:
      await home.control.refuseNext(target, "out of order");
      return `refuse ${call}`;
    case 1:
      await home.control.delayNext(target, 100 + roll(900));
      return `delay ${call}`;
    case 2:
      await home.control.mine(1 + roll(2));
      return "mine";
    case 3: {
      const [daemon, stop] = roll(3)
        ? (["zerira", home.lightning.stop] as const)
        : (["vavidurid", home.daemons.stop] as const);
      setTimeout(stop, roll(300));
      return `stop ${daemon}`;
    }
    default:
      await home.control.loseNextAnswer(target);
      return `lose the answer to ${call}`;
  }
};

/** Makes the texts and amounts of all actions unique, so that the chain shows what became of each. */
let count = 0;
let passphrase = PASSPHRASE;

const noticeIds = () =>
  state().snackbar.messages.map(({ message, values }) =>
    "id" in message ? [message.id, ...(values?.originalError ? [values.originalError] : [])].join(": ") : message.type,
  );

/** Something that a user does. Returns the outcome that the page reported, and a function that finds the real one. */
type UserAction = () => Promise<[reported: unknown, find: () => unknown]>;

const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  );

const userActions: Record<string, UserAction> = {
  send: async () => {
    const { dispatch } = page.store;
    const amount = COIN + count;
    const transaction = () => state().control.constructTxResponse;
    dispatch(control.clearTransaction());
    await dispatch(control.constructTransactionAttempt(0, 0, [{ destination: STRANGER, amount }]));
    const { rawTx } = transaction() ?? {};
    if (!rawTx) return [0, () => countPayments(amount)];
    await dispatch(control.signTransactionAttempt(passphrase, rawTx, 0));
    await eventually(() => expect(state().control.publishTransactionRequestAttempt).toBeFalsy());
    // the user presses Send again
    const { signedTransaction } = transaction() ?? {};
    if (signedTransaction) await dispatch(control.publishTransactionAttempt(signedTransaction));
    return [transaction() ? 0 : 1, () => countPayments(amount)];
  },
  "buy a ticket": async () => {
    const { vspTickets } = home.control.network.chain;
    const before = vspTickets.size;
    const value = state().walletLoader.mixedAccount!;
    const account = { value, name: "mixed", spendable: 1000 * COIN, encrypted: true };
    await page.store.dispatch(control.purchaseTicketsAttempt(passphrase, account, 1, VSP));
    const isBought = state().snackbar.messages.some(({ values }) => values?.numTickets === 1);
    return [isBought ? 1 : 0, () => vspTickets.size - before];
  },
  "create an account": async () => {
    const name = `account ${count}`;
    const isCreated = await succeeds(page.store.dispatch(control.getNextAccountAttempt(passphrase, name)));
    const find = async () => {
      const { accountsList } = await page.wallet.getAccounts(state().grpc.walletService!);
      return accountsList.some(({ accountName, accountEncrypted }) => accountName === name && accountEncrypted);
    };
    return [isCreated, find];
  },
  "change the passphrase": async () => {
    const next = `passphrase ${count}`;
    const change = async () => {
      await page.store.dispatch(control.changePassphraseAttempt(passphrase, next, true));
      if (noticeIds().includes("settings.changePassphrase")) passphrase = next;
    };
    await change();
    const find = async () => {
      // a change that broke off can be completed
      if (passphrase !== next) await change();
      // the node uses the passphrase with which it was started
      await home.lightning.stop();
      await recover();
      const service = state().grpc.walletService!;
      const { accountsList } = await page.wallet.getAccounts(service);
      const accepts = accountsList
        .filter(({ accountEncrypted }) => accountEncrypted)
        .map(({ accountNumber }) => page.wallet.setAccountPassphrase(service, accountNumber, passphrase, passphrase));
      return succeeds(Promise.all([page.wallet.changePassphrase(service, passphrase, passphrase, true), ...accepts]));
    };
    return [true, find];
  },
  mix: async () => {
    const { mixedAccount, changeAccount } = state().walletLoader;
    const request = { mixedAccount: mixedAccount!, changeAccount: changeAccount!, mixedAccountBranch: 0 };
    await page.store.dispatch(accountMixer.runAccountMixer({ passphrase, ...request }));
    const stop = () => page.store.dispatch(accountMixer.stopAccountMixer());
    await stop();
    // a purchase at the same time starts the mixer again that it has paused
    return [false, () => stop().then(() => state().grpc.accountMixerRunning)];
  },
  "pay by Lightning": async () => {
    const request = home.control.createInvoice(COIN / 100, `invoice ${count}`);
    const { paymentHash } = decodeRequest(request, "testnet");
    await succeeds(page.store.dispatch(lightning.sendPayment(request)));
    const status = () => {
      const entry = selectors.lnPaymentEntries(state()).find((payment) => payment.paymentHash === paymentHash);
      return entry && selectors.paymentStatus(entry);
    };
    const find = async () => {
      const isPaid = (await page.ln.listPayments(state().ln.client!)).some((one) => one.paymentHash === paymentHash);
      await eventually(() => expect(isPaid ? ["confirmed"] : ["failed", undefined]).toContain(status()));
      return true;
    };
    return [true, find];
  },
  "open a channel": async () => {
    const countChannels = () => new ChannelBalances(home.control.network).channels().length;
    const before = countChannels();
    const isOpened = await succeeds(page.store.dispatch(lightning.openChannel(PEERS[0]!.key, COIN)));
    return [isOpened ? 1 : 0, () => countChannels() - before];
  },
};

const hasStopped = async () => !home.daemons.running() || !(await page.ln.zeriraCreds());

/** Ends all disturbances that have not happened yet, and opens the wallet and its node again if a daemon has stopped. */
const recover = async () => {
  const { network } = home.control;
  // the daemon may be stopped a moment later
  await pause(300);
  for (const id of network.chain.orders.keys()) await network.ask("finishOrder", id);
  if (!home.daemons.running()) {
    await page.store.dispatch(closeWalletRequest());
    page.show();
    await page.choose("mine");
    await page.openWallet();
    await eventually(() => expect(state().ln.exists).toBe(true));
  }
  if (await page.ln.zeriraCreds()) return;
  await eventually(() => expect(state().ln).toMatchObject({ active: false, exists: true }));
  await page.store.dispatch(lightning.startZerira(passphrase, false));
};

/** Waits until the page shows the balance of the chain, and no account is unlocked that nothing needs. */
const settle = async () => {
  await home.control.mine();
  await eventually(() => {
    const total = selectors.balances(state()).reduce((sum, account) => sum + account.total, 0);
    expect(total).toBe(readOwnCoins(process.env.HOME!, home.control).atoms);
  });
  await eventually(async () => {
    const { accountsList } = await page.wallet.getAccounts(state().grpc.walletService!);
    const unlocked = accountsList.filter(({ accountUnlocked }) => accountUnlocked);
    const numbers = unlocked.map(({ accountNumber }) => accountNumber);
    expect(control.filterUnlockableAccounts(numbers, state())).toEqual([]);
  });
};

it.each(Array.from({ length: RUNS }, (_, run) => FIRST + run))(
  "the page and the chain agree after every step of run %d",
  async (seed) => {
    const roll = seededRandom(seed);
    const names = Object.keys(userActions);
    const steps: string[] = [];
    try {
      for (let step = 0; step < STEPS; step++) {
        const chosen = new Set(Array.from({ length: 1 + roll(2) }, () => names[roll(names.length)]!));
        page.store.dispatch({ type: "SNACKBAR_DISMISS_MESSAGES", newMessages: [] });
        for (let i = roll(3); i > 0; i--) steps.push(`(${await disturb(roll)})`);
        steps.push([...chosen].join(" and "));
        count += 1;
        const done = await Promise.all(Array.from(chosen, (name) => userActions[name]!()));
        // only after a daemon has stopped may the page say that it doesn't know
        const isUnknown = noticeIds().some((id) => id.startsWith("errors.outcomeOpen")) && (await hasStopped());
        await recover();
        for (const [reported, find] of done) {
          // also after an unknown outcome, since a change of the passphrase is completed there
          const real = await find();
          if (!isUnknown) expect(reported).toEqual(real);
        }
      }
      await settle();
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error);
      throw new Error(`${reason}\nSeed ${seed}: ${steps.join(", ")}\nNotices: ${noticeIds()}`, { cause: error });
    }
  },
);
