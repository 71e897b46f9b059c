/**
 * What the page may ask of the bridge: the seven objects that are published to it, member by member.
 *
 * The page programs against these types (through `#app/bridge.ts`), and every module of the bridge is checked against
 * them. A member gives a value at once, a promise, or a stream; failed promises carry what the member says, else a
 * `ShimmedError`. Every daemon call takes the `ClientKey` of its service first, and fails without reaching the daemon
 * when the key is of another service or its wallet was closed.
 */
import type {
  AvailableWallet,
  CliOptions,
  CreateWalletDexArgs,
  DaemonRpcCredentials,
  DexReply,
  ExternalAnswer,
  GrpcVersions,
  Invocations,
  LaunchedDaemon,
  OpenDialogAnswer,
  OpenDialogOptions,
  SaveDialogAnswer,
  SelectedWallet,
  StartDaemonParams,
  WalletRpcSettings,
  WalletStartResult,
} from "#app/constants/channels.ts";
import type { ServiceEndpoints } from "#app/constants/endpoints.ts";
import type {
  AccountNotification,
  Accounts,
  AddressValidation,
  Agendas,
  AutoBuyerRequest,
  Balance,
  BallotVote,
  BestBlock,
  BlockDescription,
  ChangeDestination,
  ClientKey,
  CoinjoinSums,
  CommittedTicket,
  ConstructedTransaction,
  DecodedTransactionRecord,
  EligibleTickets,
  GeneratedSeed,
  HttpAnswer,
  ListedVSP,
  MixingAccounts,
  NextAddress,
  PeerInfo,
  ProposalWalletVote,
  PurchasedTickets,
  RawProposal,
  RescanProgress,
  SignReply,
  SignTransactionResult,
  StakeInfo,
  StreamedResponse,
  SyncNotification,
  TicketPrice,
  TicketRecord,
  TransactionDetails,
  TransactionLists,
  TransactionNotification,
  TransactionOutput,
  TransactionRecord,
  TransactionTypeName,
  TreasuryPolicy,
  TSpendPolicy,
  UnspentOutput,
  VersionResponse,
  VoteChoices,
  VoteSummary,
  VotesInventory,
  VSPInfo,
  VSPTicketStatus,
  VSPTrackedTickets,
} from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import type { LnBridge } from "./lnBridge.ts";

/** Stands where the shell's event record would: the page must not get hold of the channels through it. */
type ChannelEvent = Record<string, never>;

/** A daemon's answer that says nothing. */
type EmptyRecord = Record<string, never>;

/** Text goes out as its UTF-8 bytes, bytes as they are. */
export type Passphrase = string | Uint8Array;

/** What stands in the log of a call. */
export type LogOptions = { noArguments?: boolean; noResponseData?: boolean; noErrorText?: boolean };

type Call<Args extends unknown[], Result> = (...args: Args) => Promise<Result>;
type Logged = <Args extends unknown[], Result>(
  call: Call<Args, Result>,
  name: string,
  options?: LogOptions,
) => Call<Args, Result>;

export type ApplicationCalls = {
  /** Adds a listener; those of the five others replace the one before. */
  onAppReloadRequested: (listener: (event: ChannelEvent) => unknown) => void;
  requestUIReload: () => void;
  onCheckCanClose: (listener: (event: ChannelEvent) => unknown) => void;
  onShowAboutModal: (listener: (event: ChannelEvent) => unknown) => void;
  onErrorReceived: (listener: (event: ChannelEvent, isFullNode: boolean, error: string | Error) => unknown) => void;
  onWarningReceived: (listener: (event: ChannelEvent, isFullNode: boolean, text: string) => unknown) => void;
  onDaemonStopped: (listener: (event: ChannelEvent) => unknown) => void;
  getCLIOptions: () => CliOptions;
  log: (level: string, text: string) => void;
  logOptionNoArgs: (options?: LogOptions) => LogOptions;
  logOptionNoResponseData: (options?: LogOptions) => LogOptions;
  withLog: Logged;
  withLogNoArgs: Logged;
  withLogNoResponseData: Logged;
  withLogNoData: Logged;
  setupProxy: () => void;
  copyToClipboard: (text: string) => void;
  readFromClipboard: () => string;
  /** Opens http and https addresses only; raises an error for any other. */
  openExternalURL: (url: string) => void;
  showSaveDialog: (options?: OpenDialogOptions) => Promise<SaveDialogAnswer>;
  showOpenDialog: (options?: OpenDialogOptions) => Promise<OpenDialogAnswer>;
  getSelectedWallet: () => SelectedWallet | null;
  setSelectedWallet: (wallet: SelectedWallet | null) => true;
  getVavaRpcCredentials: () => Partial<DaemonRpcCredentials>;
  dropVava: () => Promise<void>;
  changeMenuLocale: (locale: string) => true;
  grpcVersionsDetermined: (versions: Partial<GrpcVersions>) => void;
  genQRCodeSVG: (text: string) => string;
  getCustomTranslationMessages: () => Record<string, string> | undefined;
  /** The addresses of the outside services, local stand-ins included. */
  getServiceEndpoints: () => ServiceEndpoints;
};

/** A configuration store as the page may use it. What `set` stores is in the file when it returns. */
export type ConfigView = {
  get: <Value = unknown>(key: string, fallback?: Value) => Value;
  set: (key: string, value: unknown) => void;
  delete: (key: string) => void;
};

/** `values` is all that it held when it was asked for: each `get` is a question of its own, for which the page waits. */
export type GlobalConfigView = ConfigView & { values: Readonly<Record<string, unknown>> };

export type ConfigurationCalls = {
  /** Its `set` refuses `allowed_vsp_hosts`. */
  getGlobalCfg: () => GlobalConfigView;
  getWalletCfg: (testnet: boolean, walletName: string) => ConfigView;
  setLastHeight: (height: number) => void;
  getVavaCert: (certPath?: string) => Uint8Array;
  setAppdataPath: (directory: string) => void;
  getAppdataPath: () => string | undefined;
  /** Empty while none were given. */
  getRemoteCredentials: () => Partial<DaemonRpcCredentials> | undefined;
  setRemoteCredentials: (user: string, password: string, certPath: string, host: string, port: string) => void;
  getDaemonIsAdvanced: () => boolean | undefined;
  getIsSpv: () => boolean | undefined;
  getWalletPath: (testnet: boolean, walletName: string) => string;
  getAppDataDirectory: () => string;
};

export type ConfirmationCalls = {
  /** Run before a confirmation shows, and after it was answered or failed. */
  onConfirmationDialogCallbacks: (requested: () => unknown, hidden: () => unknown) => void;
};

/** Where a failure is described as a text, the promise fails with that text itself. */
export type DaemonControlCalls = {
  startDaemon: (
    params: StartDaemonParams,
    testnet: boolean,
  ) => Promise<LaunchedDaemon | DaemonRpcCredentials | undefined>;
  /** Fails with `{ connected: false, error }`. */
  connectDaemon: (params: {
    rpcCreds?: DaemonRpcCredentials;
    testnet?: boolean;
  }) => Promise<{ connected: true } | undefined>;
  getDaemonInfo: (params?: unknown) => Promise<{ isTestnet: boolean | null }>;
  getBlockCount: () => Promise<{ blockCount: number; syncHeight: number }>;
  deleteDaemonData: (appdata: string | null | undefined, testnet: boolean) => Promise<boolean>;
  stopDaemon: () => Promise<boolean>;
  startWallet: (
    walletName: string,
    testnet: boolean,
    rpc: WalletRpcSettings,
    gapLimit?: number | null,
    disableCoinTypeUpgrades?: boolean,
    isMixing?: boolean,
  ) => Promise<WalletStartResult>;
  stopWallet: () => Promise<boolean>;
  createNewWallet: (walletName: string, testnet: boolean) => Promise<true>;
  removeWallet: (walletName: string, testnet: boolean) => Promise<true>;
  getAvailableWallets: (network: string) => Promise<AvailableWallet[]>;
  getPreviousWallet: () => Promise<SelectedWallet | null | undefined>;
  setPreviousWallet: (wallet: SelectedWallet | null) => Promise<true>;
  getIsWatchingOnly: () => Promise<boolean | undefined>;
  setIsWatchingOnly: (isWatchingOnly: boolean) => Promise<true>;
  getHeightSynced: () => boolean | undefined;
  setHeightSynced: () => Promise<void>;
  /** One PEM text with the client certificate and its key: both of the last two arguments of every connector. */
  getVaviduridGrpcKeyCert: () => Uint8Array | undefined;
  allowExternalRequest: (kind: string) => Promise<true>;
  reloadAllowedExternalRequests: () => Promise<true>;
  cleanShutdown: () => Promise<true>;
  getVavaLogs: () => Promise<Uint8Array>;
  getVaviduridLogs: () => Promise<Uint8Array>;
  getZeriraLogs: () => Promise<Uint8Array>;
  getQuelmontLogs: () => Promise<string>;
  getDexLogs: (walletPath: string) => Promise<string | null>;
  getVavaLastLogLine: () => Promise<string>;
  getVaviduridLastLogLine: () => Promise<string>;
  getZeriraLastLogLine: () => Promise<string>;
  getPrivacyLogs: () => Promise<string>;
  cleanPrivacyLogs: () => Promise<Uint8Array>;
};

/** An origin is "https://" and the host's name. */
export type VSPCalls = {
  getAllVSPs: () => Promise<ListedVSP[]>;
  getVSPInfo: (origin: string) => Promise<HttpAnswer<VSPInfo>>;
  /** `sig` signs the compact JSON text of `json`. */
  getVSPTicketStatus: (request: {
    host: string;
    sig?: string;
    json: { tickethash: string };
  }) => Promise<HttpAnswer<VSPTicketStatus>>;
  /** Asks the user about a host that is not trusted yet. */
  allowVSPHost: (origin: string) => Promise<void>;
};

/** `cvURL` is the proposal server's API base for the network in use. */
export type ProposalCalls = {
  getProposalsBatch: (params: {
    cvURL: string;
    requests: { token: string; filenames: string[] }[];
  }) => Promise<HttpAnswer<{ records: Record<string, RawProposal> }>>;
  getProposalsVoteSummaryBatch: (params: {
    cvURL: string;
    tokens: string[];
  }) => Promise<HttpAnswer<{ summaries: Record<string, VoteSummary> }>>;
  getProposalDetails: (params: { cvURL: string; token: string }) => Promise<HttpAnswer<{ record: RawProposal }>>;
  getProposalVoteDetails: (params: {
    cvURL: string;
    token: string;
  }) => Promise<HttpAnswer<{ vote: { eligibletickets: string[] } }>>;
  getProposalVoteResults: (params: {
    cvURL: string;
    token: string;
  }) => Promise<HttpAnswer<{ votes: { ticket: string; votebit: string }[] }>>;
  getVotesInventory: (params: { cvURL: string }) => Promise<HttpAnswer<VotesInventory>>;
  castBallot: (params: {
    cvURL: string;
    votes: BallotVote[];
  }) => Promise<HttpAnswer<{ receipts: { errorcontext?: string }[] }>>;
  setCivaraPath: () => void;
  getEligibleTickets: (token: string) => EligibleTickets | null;
  saveEligibleTickets: (token: string, tickets: EligibleTickets) => void;
  saveCvVote: (vote: ProposalWalletVote, token: string, testnet: boolean, walletName: string) => void;
  getProposalWalletVote: (token: string, testnet: boolean, walletName: string) => ProposalWalletVote | null;
  removeCachedProposals: (tokens: string[]) => void;
};

/** Opens one service of the wallet daemon. Fails with the connection's error, after 30 seconds at the latest. */
type Connector = (
  testnet: boolean,
  walletName: string,
  address: string,
  port: string | number,
  clientKey: Passphrase,
  clientCert: Passphrase,
) => Promise<ClientKey>;

export type ServiceCalls = {
  getWalletService: Connector;
  getSeedService: Connector;
  getVersionService: Connector;
  getVotingService: Connector;
  getAgendaService: Connector;
  getTicketBuyerService: Connector;
  getAccountMixerService: Connector;
  getDecodeMessageService: Connector;
  getMessageVerificationService: Connector;
  getLoader: (params: {
    isTestNet: boolean;
    walletName: string;
    address: string;
    port: string | number;
    cert: Passphrase;
    key: Passphrase;
  }) => Promise<ClientKey>;
  getVersionResponse: (versionService: ClientKey) => Promise<VersionResponse>;
};

/** Heights may run either way; −1 and −1 give the unmined transactions, a target count of 0 sets no limit. */
export type TransactionCalls = {
  getTransactions: (
    walletService: ClientKey,
    startHeight: number,
    endHeight: number,
    targetCount?: number,
  ) => Promise<TransactionLists>;
  /** Resolves after the last call of `onTransactions`. */
  streamGetTransactions: (
    walletService: ClientKey,
    startHeight: number,
    endHeight: number,
    targetCount: number,
    onTransactions: (mined: TransactionRecord[], unmined: TransactionRecord[]) => unknown,
  ) => Promise<void>;
  /**
   * The same stream as the daemon's own messages, many at a time: what `streamHistory` of
   * `#app/middleware/walletHistory.ts` makes its records from.
   */
  streamTransactionMessages: (
    walletService: ClientKey,
    startHeight: number,
    endHeight: number,
    targetCount: number,
    onMessages: (messages: Uint8Array) => unknown,
  ) => Promise<void>;
  getTransaction: (walletService: ClientKey, txHash: string) => Promise<TransactionRecord>;
  publishUnminedTransactions: (walletService: ClientKey) => Promise<void>;
  committedTickets: (
    walletService: ClientKey,
    ticketHashes: Uint8Array[],
  ) => Promise<{ ticketAddresses: CommittedTicket[] }>;
  /** `kind`: 0 an address to hand out, 1 one for change */
  getNextAddress: (walletService: ClientKey, accountNumber: number, kind?: 0 | 1) => Promise<NextAddress>;
  validateAddress: (walletService: ClientKey, address: string) => Promise<AddressValidation>;
  listUnspentOutputs: (
    walletService: ClientKey,
    accountNumber: number,
    onOutput: (output: UnspentOutput) => unknown,
  ) => Promise<void>;
  decodeRawTransaction: (transaction: Uint8Array, chainParams: ChainParams) => DecodedTransactionRecord;
  decodeTransactionLocal: (
    transaction: Uint8Array | string,
    chainParams: ChainParams,
  ) => Promise<DecodedTransactionRecord>;
  formatTransaction: (block: BlockDescription, transaction: TransactionDetails, index?: number) => TransactionRecord;
  formatUnminedTransaction: (transaction: TransactionDetails, index?: number) => TransactionRecord;
  /** The daemon's codes and the page's names for them. */
  TRANSACTION_TYPES: Record<number, TransactionTypeName>;
};

export type QueryCalls = {
  bestBlock: (walletService: ClientKey) => Promise<BestBlock>;
  getNetwork: (walletService: ClientKey) => Promise<{ activeNetwork: number }>;
  getStakeInfo: (walletService: ClientKey) => Promise<StakeInfo>;
  getTicketPrice: (walletService: ClientKey) => Promise<TicketPrice>;
  getAccounts: (walletService: ClientKey) => Promise<Accounts>;
  getAgendas: (agendaService: ClientKey) => Promise<Agendas>;
  getVoteChoices: (votingService: ClientKey) => Promise<VoteChoices>;
  loadActiveDataFilters: (walletService: ClientKey) => Promise<EmptyRecord>;
  getBalance: (walletService: ClientKey, accountNumber: number, requiredConfirmations: number) => Promise<Balance>;
  getAccountNumber: (walletService: ClientKey, accountName: string) => Promise<{ accountNumber: number }>;
  getTSpendPolicies: (votingService: ClientKey) => Promise<{ policiesList: TSpendPolicy[] }>;
  /** `hash` in display form */
  setTSpendPolicy: (votingService: ClientKey, hash: string, policy: string) => Promise<EmptyRecord>;
  getTreasuryPolicies: (votingService: ClientKey) => Promise<{ policiesList: TreasuryPolicy[] }>;
  setTreasuryPolicy: (votingService: ClientKey, treasuryKey: string, policy: string) => Promise<EmptyRecord>;
  setAgendaVote: (votingService: ClientKey, agendaId: string, choiceId: string) => Promise<{ votebits: number }>;
  /** The hash in display form, or its bytes in wire order. */
  abandonTransaction: (walletService: ClientKey, hash: string | Uint8Array) => Promise<void>;
  getTickets: (
    walletService: ClientKey,
    startHeight: number,
    endHeight: number,
    targetCount?: number,
  ) => Promise<TicketRecord[]>;
  /** The ticket's hash in wire order. */
  getTicket: (walletService: ClientKey, ticketHash: Uint8Array) => Promise<TicketRecord>;
  /** Its first message says that mixing has begun. */
  runAccountMixerRequest: (
    mixerService: ClientKey,
    request: { mixedAccount: number; mixedAccountBranch: number; changeAccount: number },
  ) => Promise<StreamedResponse<EmptyRecord>>;
};

/** Unlock the accounts that sign or spend before the call. */
export type ControlCalls = {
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
  changePassphrase: (
    walletService: ClientKey,
    oldPassphrase: Passphrase,
    newPassphrase: Passphrase,
    isPrivate: boolean,
  ) => Promise<EmptyRecord>;
  setAccountPassphrase: (
    walletService: ClientKey,
    accountNumber: number,
    accountPassphrase: Passphrase | null | undefined,
    newAccountPassphrase: Passphrase,
    walletPassphrase?: Passphrase | null,
  ) => Promise<EmptyRecord>;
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
  constructSendAllTransaction: (
    walletService: ClientKey,
    sourceAccount: number,
    requiredConfirmations: number,
    outputs: { data: { destination: string } }[],
  ) => Promise<ConstructedTransaction>;
  /** Asks the user first; a refusal fails with "User rejected confirmation" and signs nothing. */
  signTransaction: (
    walletService: ClientKey,
    decodeMessageService: ClientKey,
    unsignedTransaction: string,
  ) => Promise<SignTransactionResult>;
  /** The answer's hash is in display form. */
  publishTransaction: (walletService: ClientKey, signedTransaction: string) => Promise<{ transactionHash: string }>;
  getPeerInfo: (walletService: ClientKey) => Promise<{ peerInfoList: PeerInfo[] }>;
  discoverUsage: (walletService: ClientKey, gapLimit: number) => Promise<EmptyRecord>;
  /** From a height, or with the height null from a block's hash in wire order. */
  rescan: (
    walletService: ClientKey,
    beginHeight?: number | null,
    beginHash?: Uint8Array,
  ) => StreamedResponse<RescanProgress>;
};

type ProcessTickets = (
  walletService: ClientKey,
  vspHost: string,
  vspPubkey: string,
  feeAccount: number,
  changeAccount: number,
) => Promise<EmptyRecord>;

/** VSP hosts are given without scheme. Unlock the accounts that sign or spend before the call. */
export type TicketCalls = {
  purchaseTickets: (
    walletService: ClientKey,
    account: { value: number },
    ticketCount: number,
    isSigned: boolean,
    vsp: { pubkey: string; host: string },
    mixing: MixingAccounts,
  ) => Promise<PurchasedTickets>;
  startTicketAutoBuyer: (
    ticketBuyerService: ClientKey,
    request: AutoBuyerRequest,
  ) => Promise<StreamedResponse<EmptyRecord>>;
  /** Hashes in display form. */
  getVSPTicketsByFeeStatus: (walletService: ClientKey, feeStatus: number) => Promise<{ ticketHashes: string[] }>;
  getVSPTrackedTickets: (walletService: ClientKey) => Promise<VSPTrackedTickets[]>;
  syncVSPTickets: ProcessTickets;
  processManagedTickets: ProcessTickets;
  processUnmanagedTicketsStartup: ProcessTickets;
  setBallotdAgendaChoices: ProcessTickets;
};

export type LoaderCalls = {
  /** Shows the seed first; a refusal fails with "User rejected confirmation" and creates nothing. */
  createWallet: (
    loader: ClientKey,
    publicPassphrase: Passphrase | null | undefined,
    privatePassphrase: Passphrase,
    seedHex: string,
  ) => Promise<void>;
  createWatchingOnlyWallet: (loader: ClientKey, extendedPubKey: string, unused?: unknown) => Promise<void>;
  openWallet: (loader: ClientKey, publicPassphrase: Passphrase) => Promise<{ watchingOnly: boolean }>;
  closeWallet: (loader: ClientKey) => Promise<void>;
  spvSync: (
    loader: ClientKey,
    peers: string[] | null | undefined,
    isDiscoveringAccounts: boolean,
    privatePassphrase?: Passphrase | null,
  ) => Promise<StreamedResponse<SyncNotification>>;
  rpcSync: (
    loader: ClientKey,
    credentials: DaemonRpcCredentials,
    isDiscoveringAccounts: boolean,
    privatePassphrase?: Passphrase | null,
  ) => Promise<StreamedResponse<SyncNotification>>;
  rescanPoint: (loader: ClientKey) => Promise<{ rescanPointHash: string }>;
  generateSeed: (seedService: ClientKey) => Promise<GeneratedSeed>;
  /** The seed in hexadecimal. */
  decodeSeed: (seedService: ClientKey, userInput: string) => Promise<{ decodedSeed: string }>;
};

export type NotificationCalls = {
  transactionNotifications: (walletService: ClientKey) => Promise<StreamedResponse<TransactionNotification>>;
  accountNotifications: (walletService: ClientKey) => Promise<StreamedResponse<AccountNotification>>;
  /** The signature in hexadecimal. */
  signMessage: (walletService: ClientKey, address: string, message: string) => Promise<{ signature: string }>;
  /** One reply per message, in order. */
  signMessages: (
    walletService: ClientKey,
    messages: { address: string; message: string }[],
  ) => Promise<{ replies: SignReply[] }>;
  /** The signature in base64. */
  verifyMessage: (
    messageVerificationService: ClientKey,
    address: string,
    message: string,
    signature: string,
  ) => Promise<{ valid: boolean }>;
};

export type WalletBridge = ApplicationCalls &
  ConfigurationCalls &
  ConfirmationCalls &
  DaemonControlCalls &
  VSPCalls &
  ProposalCalls &
  ServiceCalls &
  TransactionCalls &
  QueryCalls &
  ControlCalls &
  TicketCalls &
  LoaderCalls &
  NotificationCalls & {
    /** The daemon's transaction types by name. */
    TransactionType: { REGULAR: 0; TICKET_PURCHASE: 1; VOTE: 2; REVOCATION: 3; COINBASE: 4 };
  };

/** Files that the user chose. All members work at once and raise their errors. */
export type FsBridge = {
  /** Asks before it overwrites; raises "User canceled file overwrite" on a refusal. */
  openWritable: (path: string) => string;
  writeSync: (handle: string, data: string | Uint8Array) => number;
  /** Puts the file in its place; one that is given up leaves what was there. */
  closeSync: (handle: string, isGivenUp?: boolean) => void;
  readFileSync: {
    (path: string, options?: null): Uint8Array;
    (path: string, options: BufferEncoding | { encoding: BufferEncoding }): string;
  };
  joinPaths: (...parts: string[]) => string;
};

export type WalletCryptoBridge = { blake256: (data: Uint8Array | string) => Uint8Array };

/** The main process's answer to an invocation, under the same arguments. */
type Invoked<Channel extends keyof Invocations> = (
  ...args: Parameters<Invocations[Channel]>
) => Promise<ReturnType<Invocations[Channel]>>;

export type DexBridge = {
  start: Invoked<"start-dex">;
  stop: Invoked<"stop-dex">;
  checkInit: Invoked<"check-init-dex">;
  init: Invoked<"init-dex">;
  login: Invoked<"login-dex">;
  logout: Invoked<"logout-dex">;
  exportSeed: Invoked<"export-seed-dex">;
  createWallet: (...args: CreateWalletDexArgs) => Promise<DexReply>;
  user: Invoked<"user-dex">;
  launchWindow: Invoked<"launch-dex-window">;
  setWalletPassword: Invoked<"set-wallet-password-dex">;
};

export type TrezordBridge = {
  needsUdevRules: Invoked<"needs-udev-rules">;
  start: Invoked<"start-trezord">;
  stop: Invoked<"stop-trezord">;
  /** Sends a request to the running program, for a path without the leading slash. Any status counts as an answer. */
  request: (path: string, body?: string) => Promise<ExternalAnswer>;
};

export type Bridge = {
  fs: FsBridge;
  wallet: WalletBridge;
  walletCrypto: WalletCryptoBridge;
  dex: DexBridge;
  ln: LnBridge;
  civara: ProposalCalls;
  trezord: TrezordBridge;
};
