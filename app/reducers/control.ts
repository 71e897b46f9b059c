/**
 * State of the commands that move coins or manage the wallet: running requests, their results, and the dialogs over the
 * page.
 */
import type {
  ConstructedTransaction,
  NextAddress,
  PurchasedTickets,
  RescanProgress,
  StreamedResponse,
} from "#app/constants/records.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "./core/slice.ts";

export type AccountAddress = NextAddress & { accountNumber: number };
export type RescanRequest = { beginHash?: string; beginHeight: number };
export type ExtendedKey = { accountNumber: number; accExtendedPubKey: string };

/** The form fields from which a transaction was built. Only a transaction that still matches the form may be signed. */
export type ConstructionOrigin = {
  account: number;
  outputs: { destination: string; amount: number }[];
  sendAll: boolean;
  /** the revision of the form at the time of the request */
  revision?: number;
};

export type ConstructionResult = ConstructedTransaction & {
  rawTx?: string;
  origin?: ConstructionOrigin;
  /** Set once it is signed. From then on no other transaction may pay what the form shows, since it may be sent already. */
  signedTransaction?: string;
};

/** By account, the output script that received its last change. */
export type ChangeScripts = Readonly<Record<number, Uint8Array>>;

const fields = {
  application: {
    /** whether a dialog is open, which blocks the page below */
    modalVisible: false,
    openModals: 0,
    aboutModalMacOSVisible: false,
    cantCloseModalVisible: false,
    confirmationDialogModalVisible: false,
    pageBodyScrollHandler: none<(event: unknown) => void>(),
    pageBodyTopRef: none<unknown>(),
  },
  wallet: {
    getNextAddressRequestAttempt: false,
    getNextAddressResponse: none<AccountAddress>(),
    getNextChangeAddressResponse: none<AccountAddress>(),
    renameAccountRequestAttempt: false,
    renameAccountError: none<string>(),
    getNextAccountRequestAttempt: false,
    getNextAccountError: none<string>(),
    getAccountExtendedKeyResponse: none<ExtendedKey>(),
    changePassphraseRequestAttempt: false,
    changePassphraseError: none<string>(),
    changePassphraseSuccess: "",
    settingAccountsPassphrase: false,

    rescanRequest: none<RescanRequest>(),
    rescanResponse: none<RescanProgress>(),
    rescanCall: none<StreamedResponse<RescanProgress>>(),
    discoverUsageAttempt: false,

    constructTxRequestAttempt: false,
    constructTxResponse: none<ConstructionResult>(),
    constructTxLowBalance: false,
    changeScriptByAccount: {} as ChangeScripts,
    signTransactionRequestAttempt: false,
    /**
     * What was built for the form since its last change. Another machine may sign it, and a device that reported a failure
     * may have signed it all the same.
     */
    builtTransactions: [] as readonly string[],
    publishTransactionRequestAttempt: false,
    /** the hash in display form */
    publishTransactionResponse: none<string>(),
    purchaseTicketsRequestAttempt: false,
    purchaseTicketsResponse: none<PurchasedTickets>(),
    exportingData: false,

    monitorLockableAccountsTimer: none<() => void>(),
    /** the number of operations that need unlocked accounts */
    unlockAndExecFnRunning: 0,
  },
};

export type ControlState = StateOf<typeof fields>;

export type ControlPayloads = Requests<
  | "RENAMEACCOUNT"
  | "CHANGEPASSPHRASE"
  | "DISCOVERUSAGE"
  | "SETACCOUNTSPASSPHRASE"
  | "UNLOCKANDEXECFN"
  | "GETNEXTCHANGEADDRESS"
> &
  Requests<"GETNEXTADDRESS", { getNextAddressResponse: AccountAddress }> &
  Requests<"GETNEXTACCOUNT", { getNextAccountResponse: { accountNumber: number } }> &
  Requests<"GETACCOUNTEXTENDEDKEY", { getAccountExtendedKeyResponse: ExtendedKey }> &
  Requests<"SIGNTX", { signedTransaction: string }> &
  Requests<"PUBLISHTX", { hash: string; changeScriptByAccount: ChangeScripts }> &
  Requests<"PURCHASETICKETS", { purchaseTicketsResponse: PurchasedTickets }> & {
    GETNEXTCHANGEADDRESS_SUCCESS: { getNextChangeAddressResponse: AccountAddress };
    /** set together with its call, so that the rescan can be cancelled before its first progress */
    RESCAN_ATTEMPT: { request: RescanRequest; rescanCall?: StreamedResponse<RescanProgress> };
    RESCAN_FAILED: Failure;
    /** there is no call while the wallet rescans as part of its synchronisation */
    RESCAN_PROGRESS: { rescanCall?: StreamedResponse<RescanProgress>; rescanResponse?: RescanProgress };
    RESCAN_CANCEL: Bare;
    RESCAN_COMPLETE: Bare;
    PURCHASETICKETS_SUCCESS_LESS: { purchaseTicketsResponse: PurchasedTickets; numAttempted: number };
    CREATE_UNSIGNEDTICKETS_SUCCESS: { purchaseTicketsResponse: PurchasedTickets };
    CLEARTX: Bare;
    CONSTRUCTTX_ATTEMPT: { constructTxRequestAttempt: boolean };
    CONSTRUCTTX_FAILED: Failure;
    CONSTRUCTTX_FAILED_LOW_BALANCE: Failure;
    CONSTRUCTTX_SUCCESS: { constructTxResponse: ConstructionResult; changeScriptByAccount: ChangeScripts };
    EXPORT_STARTED: Bare;
    EXPORT_COMPLETED: { filename: string };
    EXPORT_ERROR: Failure;
    MODAL_SHOWN: Bare;
    MODAL_HIDDEN: Bare;
    SHOW_ABOUT_MODAL_MACOS: Bare;
    HIDE_ABOUT_MODAL_MACOS: Bare;
    SHOW_CANTCLOSE_MODAL: Bare;
    HIDE_CANTCLOSE_MODAL: Bare;
    CONFIRMATIONDIALOG_REQUESTED: Bare;
    CONFIRMATIONDIALOG_HIDDEN: Bare;
    MONITORLOCKACBLEACCOUNTS_STARTED: { timer: () => void };
    MONITORLOCKACBLEACCOUNTS_STOPPED: Bare;
    SET_PAGEBODY_SCROLLHANDLER: { scrollHandler?: (event: unknown) => void };
    SET_PAGEBODY_TOP_REF: { ref?: unknown };
  };

/** The one action type that differs from its constant's name. */
export const MODAL_VISIBLE = "MODAL_SHOWN";

const NO_RESCAN = { rescanCall: undefined, rescanRequest: undefined, rescanResponse: undefined };

const oneLessRunning = (_: object, { unlockAndExecFnRunning }: ControlState) => ({
  unlockAndExecFnRunning: Math.max(0, unlockAndExecFnRunning - 1),
});

/** The end of a construction. It can't replace a transaction that is being sent. */
const constructionEnded = (
  constructTxResponse: ConstructionResult | undefined,
  state: ControlState,
  constructTxLowBalance = false,
) => {
  const { signTransactionRequestAttempt: isSigning, publishTransactionRequestAttempt: isPublishing } = state;
  const isSent =
    state.constructTxResponse && (isSigning || isPublishing || state.constructTxResponse.signedTransaction);
  return { constructTxRequestAttempt: false, ...(!isSent && { constructTxResponse, constructTxLowBalance }) };
};

const ticketsPurchased = ({ purchaseTicketsResponse }: { purchaseTicketsResponse: PurchasedTickets }) => ({
  purchaseTicketsRequestAttempt: false,
  purchaseTicketsResponse,
});

export const control = slice(fields, {
  ...request("GETNEXTADDRESS", "getNextAddressRequestAttempt", { answer: "getNextAddressResponse" }),
  GETNEXTCHANGEADDRESS_SUCCESS: ({ getNextChangeAddressResponse }) => ({ getNextChangeAddressResponse }),
  ...request("RENAMEACCOUNT", "renameAccountRequestAttempt", { error: "renameAccountError" }),
  ...request("GETNEXTACCOUNT", "getNextAccountRequestAttempt", { error: "getNextAccountError" }),
  GETACCOUNTEXTENDEDKEY_ATTEMPT: { getAccountExtendedKeyResponse: undefined },
  GETACCOUNTEXTENDEDKEY_FAILED: { getAccountExtendedKeyResponse: undefined },
  GETACCOUNTEXTENDEDKEY_SUCCESS: ({ getAccountExtendedKeyResponse }) => ({ getAccountExtendedKeyResponse }),
  ...request("CHANGEPASSPHRASE", "changePassphraseRequestAttempt", { error: "changePassphraseError" }),
  CHANGEPASSPHRASE_SUCCESS: {
    changePassphraseRequestAttempt: false,
    changePassphraseError: undefined,
    changePassphraseSuccess: "Your private passphrase was successfully updated.",
  },
  ...request("SETACCOUNTSPASSPHRASE", "settingAccountsPassphrase"),

  RESCAN_ATTEMPT: ({ request, rescanCall }) => ({ rescanRequest: request, rescanCall, rescanResponse: undefined }),
  // the wallet may synchronise again while a rescan runs; the rescan's call must stay the one to cancel
  RESCAN_PROGRESS: (progress, { rescanCall }) => ({
    rescanCall: progress.rescanCall ?? rescanCall,
    rescanResponse: progress.rescanResponse,
  }),
  RESCAN_FAILED: NO_RESCAN,
  RESCAN_CANCEL: NO_RESCAN,
  RESCAN_COMPLETE: NO_RESCAN,
  ...request("DISCOVERUSAGE", "discoverUsageAttempt"),

  CONSTRUCTTX_ATTEMPT: ({ constructTxRequestAttempt }) => ({ constructTxRequestAttempt, constructTxLowBalance: false }),
  CONSTRUCTTX_FAILED: (_, state) => constructionEnded(undefined, state),
  CONSTRUCTTX_FAILED_LOW_BALANCE: (_, state) => constructionEnded(undefined, state, true),
  CONSTRUCTTX_SUCCESS: ({ constructTxResponse, changeScriptByAccount }, state) => ({
    ...constructionEnded(constructTxResponse, state),
    builtTransactions: [...state.builtTransactions, constructTxResponse.unsignedTransaction],
    changeScriptByAccount,
  }),
  CLEARTX: {
    constructTxRequestAttempt: false,
    constructTxResponse: undefined,
    constructTxLowBalance: false,
    builtTransactions: [],
  },
  ...request("SIGNTX", "signTransactionRequestAttempt"),
  SIGNTX_SUCCESS: ({ signedTransaction }, { constructTxResponse }) => ({
    signTransactionRequestAttempt: false,
    constructTxResponse: constructTxResponse && { ...constructTxResponse, signedTransaction },
  }),
  ...request("PUBLISHTX", "publishTransactionRequestAttempt"),
  PUBLISHTX_SUCCESS: ({ hash, changeScriptByAccount }) => ({
    publishTransactionRequestAttempt: false,
    publishTransactionResponse: hash,
    constructTxResponse: undefined,
    builtTransactions: [],
    changeScriptByAccount,
  }),

  ...request("PURCHASETICKETS", "purchaseTicketsRequestAttempt"),
  PURCHASETICKETS_ATTEMPT: { purchaseTicketsRequestAttempt: true },
  PURCHASETICKETS_SUCCESS: ticketsPurchased,
  PURCHASETICKETS_SUCCESS_LESS: ticketsPurchased,
  CREATE_UNSIGNEDTICKETS_SUCCESS: ticketsPurchased,
  MONITORLOCKACBLEACCOUNTS_STARTED: ({ timer }) => ({ monitorLockableAccountsTimer: timer }),
  MONITORLOCKACBLEACCOUNTS_STOPPED: { monitorLockableAccountsTimer: undefined },
  UNLOCKANDEXECFN_ATTEMPT: (_, { unlockAndExecFnRunning }) => ({ unlockAndExecFnRunning: unlockAndExecFnRunning + 1 }),
  UNLOCKANDEXECFN_SUCCESS: oneLessRunning,
  UNLOCKANDEXECFN_FAILED: oneLessRunning,
  EXPORT_STARTED: { exportingData: true },
  EXPORT_COMPLETED: { exportingData: false },
  EXPORT_ERROR: { exportingData: false },

  [MODAL_VISIBLE]: (_, { openModals }) => ({ modalVisible: true, openModals: openModals + 1 }),
  MODAL_HIDDEN: (_, { openModals }) => ({ modalVisible: openModals > 1, openModals: Math.max(0, openModals - 1) }),
  SHOW_ABOUT_MODAL_MACOS: { aboutModalMacOSVisible: true },
  HIDE_ABOUT_MODAL_MACOS: { aboutModalMacOSVisible: false },
  SHOW_CANTCLOSE_MODAL: { cantCloseModalVisible: true },
  HIDE_CANTCLOSE_MODAL: { cantCloseModalVisible: false },
  CONFIRMATIONDIALOG_REQUESTED: { confirmationDialogModalVisible: true },
  CONFIRMATIONDIALOG_HIDDEN: { confirmationDialogModalVisible: false },
  SET_PAGEBODY_SCROLLHANDLER: ({ scrollHandler }) => ({ pageBodyScrollHandler: scrollHandler }),
  SET_PAGEBODY_TOP_REF: ({ ref }) => ({ pageBodyTopRef: ref }),
} satisfies Rules<ControlState, ControlPayloads>);
