/**
 * The plain records that the bridge passes to the page.
 *
 * Amounts are whole atoms, times Unix seconds. "Display form" is a hash as people read it: its bytes in reversed order,
 * in lower-case hexadecimal. "Wire order" is the order in which the daemon sends them.
 *
 * A record named after one of the daemon's messages has one key per field: lower camel case, `…List` for repeated
 * fields, bytes as base64 text, enumerations as numbers, absent scalars as zero values, absent messages as absent keys.
 * What the main process answers is typed in `channels.ts`.
 */

/** Identifies a daemon connection in the bridge; the first argument of every daemon call. */
export type ClientKey = string;

/** A failed daemon call. It is a record, because an `Error` keeps nothing but its message on the way to the page. */
export type ShimmedError = {
  /** the daemon's status, missing if the call never reached it */
  code?: number;
  toString: () => string;
};

/** A stream of a daemon's messages. Each event has one handler; a later one replaces it. */
export type StreamedResponse<Data, Request = never> = {
  on: {
    (event: "data", handler: (data: Data) => unknown): unknown;
    (event: "end", handler: () => unknown): unknown;
    /** after `cancel()`, an error follows whose text contains "Cancelled" */
    (event: "error", handler: (error: ShimmedError) => unknown): unknown;
  };
  emit: (event: string, ...args: unknown[]) => unknown;
  /** only for bidirectional streams */
  write: (request: Request) => unknown;
  cancel: () => void;
};

// Transactions

/** One input of a transaction that the wallet owned. */
export type DebitRecord = { index: number; previousAccount: number; previousAmount: number };

/** One output of a transaction that the wallet owns; `internal` marks an address of the change branch. */
export type CreditRecord = {
  index: number;
  account: number;
  internal: boolean;
  amount: number;
  address: string;
  outputScript: string;
};

/** A transaction as the wallet daemon describes it. */
export type TransactionDetails = {
  /** wire order, empty when there is none */
  hash: Uint8Array;
  /** the serialized transaction; a `TransactionRecord` has it once, as `rawTx` */
  transaction?: Uint8Array;
  debitsList: DebitRecord[];
  creditsList: CreditRecord[];
  fee: number;
  timestamp: number;
  transactionType: number;
};

export type TransactionTypeName = "regular" | "ticket" | "vote" | "revocation" | "coinbase";
export type TransactionDirection = "received" | "sent" | "ticketfee";

/** Streams the daemon's own messages about transactions, many at a time. */
export type StreamTransactionMessages = (
  walletService: ClientKey,
  startHeight: number,
  endHeight: number,
  targetCount: number,
  onMessages: (messages: Uint8Array) => unknown,
) => Promise<void>;

export type TransactionRecord = {
  /** the block's time, or the transaction's own if it is unmined */
  timestamp: number;
  /** −1 if unmined, and always from `getTransaction` */
  height: number;
  /** wire order */
  blockHash: Uint8Array | null;
  /** the index in the list in which it arrived */
  index?: number;
  /** wire order; display form in the transactions of a `TicketRecord` */
  hash: Uint8Array | string;
  /** display form */
  txHash: string | null;
  tx: TransactionDetails;
  txType?: TransactionTypeName;
  debitsAmount: number;
  creditsAmount: number;
  /** the daemon's code, see `wallet.TransactionType` */
  type: number;
  /** credits minus debits */
  amount: number;
  fee: number;
  debitAccounts: number[];
  creditAddresses: string[];
  /** a ticket, a vote or a revocation; never a coinbase */
  isStake: boolean;
  credits: CreditRecord[];
  debits: DebitRecord[];
  /** the serialized transaction in hexadecimal */
  rawTx: string | null;
  /** absent for stake transactions */
  direction?: TransactionDirection;
  isMix: boolean;
};

/** The block of a transaction that is being formatted. */
export type BlockDescription = { hash?: Uint8Array | null; height: number; timestamp?: number | null };

export type TransactionLists = { mined: TransactionRecord[]; unmined: TransactionRecord[] };

export type UnspentOutput = { amount: number; txHash: string; outpointIndex: number };

/** `ticket` is the ticket's hash in display form, `address` the one whose key signs its votes. */
export type CommittedTicket = { ticket: string; address: string };

/** A decoded output script; only `error` is set when it cannot be parsed. */
export type OutputScript = {
  scriptClass?: number;
  address?: string | null;
  requiredSig?: number;
  asm?: string;
  error?: string;
};

/** A raw transaction, decoded without the daemon. */
export type DecodedTransactionRecord = {
  version: number;
  serType: number;
  numInputs: number;
  inputs: {
    prevTxId: string;
    outputIndex: number;
    outputTree: number;
    sequence: number;
    index: number;
    valueIn?: number;
    blockHeight?: number;
    blockIndex?: number;
    sigScript?: Uint8Array;
  }[];
  numOutputs: number;
  outputs: { value: number; version: number; script: Uint8Array; index: number; decodedScript: OutputScript }[];
  lockTime: number;
  expiry: number;
};

export type NextAddress = { address: string; publicKey: string };

export type AddressValidation = {
  isValid: boolean;
  isMine: boolean;
  accountNumber: number;
  pubKeyAddr: string;
  pubKey: string;
  isScript: boolean;
  pkScriptAddrsList: string[];
  scriptType: number;
  payToAddrScript: string;
  sigsRequired: number;
  isInternal: boolean;
  index: number;
};

// Tickets and voting

export type TicketStatus = "unknown" | "unmined" | "immature" | "live" | "voted" | "missed" | "expired" | "revoked";

export type TicketRecord = {
  status?: TicketStatus;
  /** `hash` in display form */
  block: { hash: string; height: number; timestamp: number } | null;
  /** its `hash` is in display form; `vspHost` carries its scheme, and is empty without a VSP */
  ticket: TransactionRecord & { vspHost: string };
  /** an empty transaction (no `txHash`) while the ticket is unspent */
  spender: TransactionRecord;
};

export type StakeInfo = {
  poolSize: number;
  allMempoolTix: number;
  ownMempoolTix: number;
  immature: number;
  live: number;
  voted: number;
  missed: number;
  revoked: number;
  expired: number;
  totalSubsidy: number;
  unspent: number;
};

export type TicketPrice = { ticketPrice: number; height: number };

export type Agenda = {
  id: string;
  description: string;
  mask: number;
  choicesList: { id: string; description: string; bits: number; isAbstain: boolean; isNo: boolean }[];
  startTime: number;
  expireTime: number;
};
export type Agendas = { version: number; agendasList: Agenda[] };

export type VoteChoice = { agendaId: string; agendaDescription: string; choiceId: string; choiceDescription: string };
export type VoteChoices = { version: number; choicesList: VoteChoice[]; votebits: number };

/** `hash`: the treasury spend's transaction, in display form */
export type TSpendPolicy = { hash: string; policy: string };
/** `key`: the treasury key in hexadecimal */
export type TreasuryPolicy = { key: string; policy: string };

/** The tickets that the wallet daemon tracks for one VSP; `host` carries its scheme, hashes are in display form. */
export type VSPTrackedTickets = {
  host: string;
  tickets: {
    ticketHash: string;
    commitmentAddress: string;
    votingAddress: string;
    fee: number;
    feeHash: string;
    state: number;
  }[];
};

export type PurchasedTickets = {
  /** display form */
  ticketHashes: string[];
  ticketHashesList: string[];
  /** the unsigned tickets and the transaction that funds them, in base64 */
  ticketsList: string[];
  splitTx: string;
};

/** Zero or none: no such account. */
export type MixingAccounts = {
  mixedAccount?: number | null;
  changeAccount?: number | null;
  mixedAcctBranch?: number | null;
};

export type AutoBuyerRequest = MixingAccounts & {
  balanceToMaintain: number;
  accountNum: number;
  pubkey: string;
  /** without scheme */
  host: string;
};

// Accounts, chain and peers

export type Account = {
  accountNumber: number;
  accountName: string;
  totalBalance: number;
  externalKeyCount: number;
  internalKeyCount: number;
  importedKeyCount: number;
  accountEncrypted: boolean;
  accountUnlocked: boolean;
};
export type Accounts = { accountsList: Account[]; currentBlockHash: string; currentBlockHeight: number };

/** The balance of an account according to the daemon. */
export type Balance = {
  total: number;
  spendable: number;
  immatureReward: number;
  immatureStakeGeneration: number;
  lockedByTickets: number;
  votingAuthority: number;
  unconfirmed: number;
};

/** One account in the page, combined from `Account` and `Balance`. */
export type AccountBalance = Balance & {
  accountNumber: number;
  accountName: string;
  externalKeys: number;
  internalKeys: number;
  importedKeys: number;
  encrypted: boolean;
  unlocked: boolean;
  hidden: boolean;
  HDPath: string;
};

export type BestBlock = { height: number; hash: string };

export type PeerInfo = {
  id: number;
  addr: string;
  addrLocal: string;
  services: string;
  version: number;
  subVer: string;
  startingHeight: number;
  banScore: number;
};

export type CoinjoinSums = { dataList: { accountNumber: number; coinjoinTxsSum: number }[] };

export type VersionResponse = {
  versionString: string;
  major: number;
  minor: number;
  patch: number;
  prerelease: string;
  buildMetadata: string;
};

// Sending

export type TransactionOutput = { destination: string; amount: number | string };
export type ChangeDestination = { script?: Uint8Array | null; address?: string | null };

export type ConstructedTransaction = {
  /** hexadecimal */
  unsignedTransaction: string;
  totalPreviousOutputAmount: number;
  totalOutputAmount: number;
  estimatedSignedSize: number;
  /** −1: no change */
  changeIndex: number;
  /** the sum of the given outputs */
  totalAmount: number;
};

/** `transaction` is the signed transaction in hexadecimal. */
export type SignTransactionResult = { transaction: string; unsignedInputIndexes: number[] };

/** `signature` in hexadecimal; empty, with `error` set, for a message that was not signed */
export type SignReply = { signature: string; error: string };

// Loading and following a wallet

/** `seedBytes` is the seed in hexadecimal, `seedHex` the daemon's own text for it. */
export type GeneratedSeed = { seedBytes: string; seedHex: string; seedMnemonic: string };

/** One step of a wallet's synchronisation; `notificationType` determines which other fields are set. */
export type SyncNotification = {
  synced: boolean;
  /** 0 synced, 1 unsynced, 2 and 3 a peer came or went, 4–6 filters, 7–9 headers, 10–11 addresses, 12–14 rescan */
  notificationType: number;
  fetchHeaders?: { fetchedHeadersCount: number; lastHeaderTime: number };
  fetchMissingCfilters?: { fetchedCfiltersStartHeight: number; fetchedCfiltersEndHeight: number };
  rescanProgress?: { rescannedThrough: number };
  peerInformation?: { peerCount: number; address: string };
};

export type RescanProgress = { rescannedThrough: number };

/** Hashes in display form. */
export type TransactionNotification = {
  attachedBlocks: {
    hash: string;
    height: number;
    timestamp: number;
    approvesParent: boolean;
    prevBlock: string;
    transactions: TransactionRecord[];
  }[];
  detachedBlocks: string[];
  detachedBlockHeaders: { hash: string; height: number; timestamp: number; prevBlock: string }[];
  unminedTransactions: TransactionRecord[];
  /** all known ones, not only the new ones */
  unminedTransactionHashes: string[];
};

export type AccountNotification = {
  accountNumber: number;
  accountName: string;
  externalKeyCount: number;
  internalKeyCount: number;
  importedKeyCount: number;
};

// Public services

/** An answer with status 200; `data` is its parsed body. */
export type HttpAnswer<Data> = { status: number; data: Data };

/** One ticket's vote on a proposal: `votebit` and `signature` in hexadecimal. */
export type BallotVote = { token: string; ticket: string; votebit: string; signature: string };

/** The tickets that may vote on a proposal, cached in the application's data. */
export type EligibleTickets = { eligibleTickets: string[] };

/** One of the options of a vote; `bit` as in the vote's summary. */
export type VoteOption = { id: string; bit: string | number };

/** A ticket that may vote on a proposal, and the address that signs its vote. */
export type WalletEligibleTicket = { ticket: string; address: string };

/** The wallet's own vote on a proposal, stored in the wallet's directory and never replaced. */
export type ProposalWalletVote = {
  token: string;
  walletEligibleTickets: WalletEligibleTicket[];
  voteChoice: VoteOption;
};
