/** The page's store with an open wallet and a fake daemon: for orders of answers that a real one rarely produces. */
import type { WalletBridge } from "#app/bridge.ts";
import type { AccountBalance, StreamedResponse, TransactionRecord } from "#app/constants/records.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { shimStreamedResponse } from "#app/wallet/streams.ts";
import { putBridge } from "./bridge.ts";
import { testState } from "./testState.ts";

type Changes = NonNullable<Parameters<typeof testState>[0]>;

/** The keys of an open wallet's daemon connections. */
const services = {
  walletService: "wallet",
  agendaService: "agendas",
  votingService: "voting",
  accountMixerService: "mixer",
  decodeMessageService: "decoder",
  messageVerificationService: "verifier",
  ticketBuyerService: "buyer",
};

/** `answers` can be changed while the wallet is open. */
export const openFakeWallet = (answers: Partial<WalletBridge>, state: Changes = {}) => {
  putBridge({ wallet: answers });
  const history = createPageHistory("/wallet");
  const store = configureStore(
    testState({
      ...state,
      daemon: { walletName: "test", ...state.daemon },
      grpc: { ...services, currentBlockHeight: 100, ...state.grpc },
    }),
    history,
  );
  return { store, history, answers };
};

/**
 * A fake function whose calls wait until the test answers them: `call` is the function itself, `asked` its arguments,
 * in order.
 */
export const heldCalls = <Args extends unknown[], Answer>() => {
  const asked: { args: Args; answer: (answer: Answer) => void; refuse: (error: unknown) => void }[] = [];
  const call = (...args: Args) =>
    new Promise<Answer>((answer, refuse) => {
      asked.push({ args, answer, refuse });
    });
  return { call, asked };
};

/** An account with a passphrase of its own and no coins. */
export const testAccount = (
  accountNumber: number,
  accountName = `account ${accountNumber}`,
  changes: Partial<AccountBalance> = {},
): AccountBalance => ({
  accountNumber,
  accountName,
  encrypted: true,
  unlocked: false,
  hidden: false,
  HDPath: "",
  externalKeys: 0,
  internalKeys: 0,
  importedKeys: 0,
  total: 0,
  spendable: 0,
  immatureReward: 0,
  immatureStakeGeneration: 0,
  lockedByTickets: 0,
  votingAuthority: 0,
  unconfirmed: 0,
  ...changes,
});

/**
 * Returns the answers of a daemon that locks and unlocks these accounts, all with the passphrase "right". `unlocked`
 * contains the unlocked ones; `pace` can delay the answers.
 */
export const lockedAccounts = (
  balances: readonly AccountBalance[],
  pace: <T>(answer: Promise<T>) => Promise<T> = (answer) => answer,
) => {
  const unlocked = new Set<number>();
  const answers = {
    getAccounts: () => {
      const accountsList = balances.map((known) => ({
        ...known,
        totalBalance: known.total,
        externalKeyCount: known.externalKeys,
        internalKeyCount: known.internalKeys,
        importedKeyCount: known.importedKeys,
        accountEncrypted: known.encrypted,
        accountUnlocked: unlocked.has(known.accountNumber),
      }));
      return pace(Promise.resolve({ accountsList, currentBlockHash: "", currentBlockHeight: 1 }));
    },
    getBalance: async (_service, number) => balances.find(({ accountNumber }) => accountNumber === number)!,
    unlockAccount: async (_service, passphrase, number) => {
      await pace(Promise.resolve());
      if (passphrase !== "right") throw new Error("invalid passphrase");
      unlocked.add(number);
      return true;
    },
    lockAccount: async (_service, number) => {
      await pace(Promise.resolve());
      unlocked.delete(number);
      return true;
    },
  } satisfies Partial<WalletBridge>;
  return { unlocked, answers };
};

/** A regular transaction that moves no coins; without a height, it is unmined. */
export const testTransaction = (
  txHash: string,
  height = -1,
  changes: Partial<TransactionRecord> = {},
): TransactionRecord => ({
  txHash,
  height,
  timestamp: 1,
  blockHash: null,
  hash: "",
  tx: { hash: new Uint8Array(), debitsList: [], creditsList: [], fee: 0, timestamp: 1, transactionType: 0 },
  txType: "regular",
  debitsAmount: 0,
  creditsAmount: 0,
  type: 0,
  amount: 0,
  fee: 0,
  debitAccounts: [],
  creditAddresses: [],
  isStake: false,
  credits: [],
  debits: [],
  rawTx: null,
  direction: "received",
  isMix: false,
  ...changes,
});

/** A fake stream of a daemon, controlled by the test: `stream` is the page's end of it. */
export class StreamSource {
  readonly #listeners = new Map<string, (what?: unknown) => void>();
  isCancelled = false;

  stream<Data>(): StreamedResponse<Data> {
    return shimStreamedResponse(this) as unknown as StreamedResponse<Data>;
  }
  on(event: string, listener: (what: never) => void): void {
    this.#listeners.set(event, listener as (what?: unknown) => void);
  }
  cancel(): void {
    this.isCancelled = true;
    this.send("error", new Error("1 CANCELLED: Cancelled on client"));
  }
  send(event: "data" | "end" | "error", what?: unknown): void {
    this.#listeners.get(event)?.(what);
  }
}
