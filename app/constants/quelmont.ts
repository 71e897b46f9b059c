/** Constants that all processes share. Many are stored in files, so their texts must not change. */

export const MAINNET = "mainnet";
export const TESTNET = "testnet";
export type Network = typeof MAINNET | typeof TESTNET;

export const TAV = "TAV";
export const ATOMS = "atoms";
export type CurrencyDisplay = typeof TAV | typeof ATOMS;

// The ways to enter a seed when a wallet is restored.
export const WORDS = "words";
export const HEX = "hex";

export const BATCH_TX_COUNT = 10;
export const RECENT_TX_COUNT = 8;
export const DESC = "desc";
export const ASC = "asc";
export const ALL = "all";
export const MENU_LINKS_PER_ROW = 4;

// Transaction kinds.
export const TICKET = "ticket";
export const VOTE = "vote";
export const REVOCATION = "revocation";
export const COINBASE = "coinbase";
export const REGULAR = "regular";
export const MIXED = "mixed";

// Ticket states.
export const UNKNOWN = "unknown";
export const UNMINED = "unmined";
export const IMMATURE = "immature";
export const LIVE = "live";
export const VOTED = "voted";
export const MISSED = "missed";
export const EXPIRED = "expired";
export const REVOKED = "revoked";
export const ELIGIBLE = "eligible";
/** Tickets that may still vote. */
export const UNSPENT_TICKETS: readonly unknown[] = [UNMINED, IMMATURE, LIVE];

// Transaction directions.
export const TRANSACTION_DIR_RECEIVED = "received";
export const TICKET_FEE = "ticketfee";
export const TRANSACTION_DIR_SENT = "sent";
export const SELFTRANSFER = "self";

export const DEFAULT_ACCOUNT = "default";
export const IMPORTED_ACCOUNT = "imported";
export const IMPORTED_ACCOUNT_NUMBER = 2 ** 31 - 1;
export const MIXED_ACCOUNT = "mixed";
export const CHANGE_ACCOUNT = "unmixed";

// The wallet daemon's numbers for the fee status of a VSP ticket.
export const VSP_FEE_PROCESS_STARTED = 0;
export const VSP_FEE_PROCESS_PAID = 1;
export const VSP_FEE_PROCESS_ERRORED = 2;
export const VSP_FEE_PROCESS_CONFIRMED = 3;

// Icon keys of the screen headers.
export const ACCOUNTS_ICON = "accounts";
export const SECURITY_ICON = "security";
export const SETTINGS_ICON = "settings";
export const TRANSACTIONS_ICON = "transactions";
export const GOVERNANCE_ICON = "governance";
export const LN_ICON = "ln";
export const DEX_ICON = "dex";
export const TICKET_ICON = "ticket";
export const TICKETS_ICON = "tickets";
export const TREZOR_ICON = "trezor";
export const IN_ICON = "in";
export const OUT_ICON = "out";
export const TICKETFEE_ICON = "ticketfee";
export const VOTE_ICON = "vote";
export const REVOCATION_ICON = "revocation";
export const MISSED_ICON = "missed";
export const UNMINED_ICON = "unmined";
export const IMMATURE_ICON = "immature";
export const MIXED_ICON = "mixed";
export const SELF_ICON = "self";

// The kinds of external services: a request is sent only if the user has allowed its kind.
export const EXTERNALREQUEST_NETWORK_STATUS = "EXTERNALREQUEST_NETWORK_STATUS";
export const EXTERNALREQUEST_STAKEPOOL_LISTING = "EXTERNALREQUEST_STAKEPOOL_LISTING";
export const EXTERNALREQUEST_UPDATE_CHECK = "EXTERNALREQUEST_UPDATE_CHECK";
export const EXTERNALREQUEST_CIVARA = "EXTERNALREQUEST_CIVARA";
export const EXTERNALREQUEST_DAZORUV = "EXTERNALREQUEST_DAZORUV";
export const EXTERNALREQUEST_DEX = "EXTERNALREQUEST_DEX";
export const EXTERNALREQUEST_TREZOR_BRIDGE = "EXTERNALREQUEST_TREZOR_BRIDGE";

/** The kinds that the standard privacy choice allows. */
export const STANDARD_EXTERNAL_REQUESTS: readonly string[] = [
  EXTERNALREQUEST_NETWORK_STATUS,
  EXTERNALREQUEST_STAKEPOOL_LISTING,
  EXTERNALREQUEST_UPDATE_CHECK,
  EXTERNALREQUEST_DAZORUV,
];

export const PROXYTYPE_PAC = "PROXYTYPE_PAC";
export const PROXYTYPE_HTTP = "PROXYTYPE_HTTP";
export const PROXYTYPE_SOCKS4 = "PROXYTYPE_SOCKS4";
export const PROXYTYPE_SOCKS5 = "PROXYTYPE_SOCKS5";

// The page's names for the Lightning daemon's states.
export const INVOICE_STATUS_OPEN = "open";
export const INVOICE_STATUS_SETTLED = "settled";
export const INVOICE_STATUS_EXPIRED = "expired";
export const INVOICE_STATUS_CANCELED = "canceled";
export const PAYMENT_STATUS_CONFIRMED = "confirmed";
export const PAYMENT_STATUS_FAILED = "failed";
export const PAYMENT_STATUS_PENDING = "pending";
export const CHANNEL_STATUS_ACTIVE = "active";
export const CHANNEL_STATUS_PENDING = "pending";
export const CHANNEL_STATUS_CLOSED = "closed";

/** How many bytes of a daemon's output are kept in memory, and how many of a log file's end are shown. */
export const MAX_LOG_LENGTH = 50_000;

export const unknownFn = (argument: string): void => {
  console.log("%s is not a valid option!", argument);
};

/** The command-line options for the parser. */
export const OPTIONS = {
  boolean: ["debug", "testnet", "mainnet", "help", "version", "advanced", "spv"],
  string: ["extrawalletargs", "custombinpath", "spvconnect", "rpcuser", "rpcpass", "rpccert", "rpcconnect"],
  default: { debug: false },
  alias: { d: "debug", h: "help", v: "version" },
  // the parser's types require a return value, which it ignores
  unknown: unknownFn as (argument: string) => boolean,
};
