/*
 * Types the calls that change or use an open wallet: its accounts, keys and passphrases, its
 * transactions and its rescans. A payment takes three separate calls, to construct, sign and
 * publish, and the caller carries the result of each to the next. Most calls answer with a
 * promise, but a rescan returns its stream directly, so its progress and its failure arrive as
 * events.
 */
import type {
  ChangeDestination,
  ClientKey,
  CoinjoinSums,
  ConstructedTransaction,
  PeerInfo,
  RescanProgress,
  SignTransactionResult,
  StreamedResponse,
  TransactionOutput,
} from "#app/constants/records.ts";
import type { EmptyRecord, Passphrase } from "./common.ts";

/** Unlock the accounts that sign or spend before these calls. */
export type ControlCalls = {
  /**
   * Resolves with the new account's number, by which the other calls address the account; the name
   * serves only as a label that `renameAccount` can change.
   */
  getNextAccount: (
    walletService: ClientKey,
    passphrase: Passphrase,
    accountName: string,
  ) => Promise<{ accountNumber: number }>;
  getAccountExtendedKey: (walletService: ClientKey, accountNumber: number) => Promise<{ accExtendedPubKey: string }>;
  renameAccount: (walletService: ClientKey, accountNumber: number, newName: string) => Promise<EmptyRecord>;
  importPrivateKey: (
    walletService: ClientKey,
    passphrase: Passphrase,
    accountNumber: number,
    wif: string,
    isRescanned: boolean,
    scanFrom: number,
  ) => Promise<EmptyRecord>;
  /**
   * Both passphrases have the same type, so the compiler does not notice when old and new are
   * swapped.
   */
  changePassphrase: (
    walletService: ClientKey,
    oldPassphrase: Passphrase,
    newPassphrase: Passphrase,
    isPrivate: boolean,
  ) => Promise<EmptyRecord>;
  /**
   * The account's own passphrases come before the wallet's. The current one may be null but must
   * still be passed, or the new one would take its position.
   */
  setAccountPassphrase: (
    walletService: ClientKey,
    accountNumber: number,
    accountPassphrase: Passphrase | null | undefined,
    newAccountPassphrase: Passphrase,
    walletPassphrase?: Passphrase | null,
  ) => Promise<EmptyRecord>;
  /**
   * Resolves with true, not with an empty record. Unlocking and locking are separate calls, so a
   * caller that unlocks an account must also lock it again, even after a failure in between.
   */
  unlockAccount: (walletService: ClientKey, passphrase: Passphrase, accountNumber: number) => Promise<true>;
  lockAccount: (walletService: ClientKey, accountNumber: number) => Promise<true>;
  getCoinjoinOutputspByAcctReq: (walletService: ClientKey) => Promise<CoinjoinSums>;
  constructTransaction: (
    walletService: ClientKey,
    sourceAccount: number,
    requiredConfirmations: number,
    outputs: TransactionOutput[],
    change?: ChangeDestination | null,
  ) => Promise<ConstructedTransaction>;
  /**
   * Unlike the outputs of `constructTransaction`, these carry a destination without an amount, and
   * there is no parameter for change.
   */
  constructSendAllTransaction: (
    walletService: ClientKey,
    sourceAccount: number,
    requiredConfirmations: number,
    outputs: { data: { destination: string } }[],
  ) => Promise<ConstructedTransaction>;
  /**
   * Asks the user first; a refusal rejects with "User rejected confirmation" and signs nothing. `onAccepted` is called
   * before the signing.
   */
  signTransaction: (
    walletService: ClientKey,
    decodeMessageService: ClientKey,
    unsignedTransaction: string,
    onAccepted?: () => void,
  ) => Promise<SignTransactionResult>;
  /** The returned hash is in display form. */
  publishTransaction: (walletService: ClientKey, signedTransaction: string) => Promise<{ transactionHash: string }>;
  getPeerInfo: (walletService: ClientKey) => Promise<{ peerInfoList: PeerInfo[] }>;
  discoverUsage: (walletService: ClientKey, gapLimit: number) => Promise<EmptyRecord>;
  /** Rescans from a height or, if that is null, from a block's hash in wire order. */
  rescan: (
    walletService: ClientKey,
    beginHeight?: number | null,
    beginHash?: Uint8Array,
  ) => StreamedResponse<RescanProgress>;
};
