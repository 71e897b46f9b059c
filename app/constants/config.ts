/** Keys and defaults of the two kinds of `config.json`: one for the application, one for each wallet. */
import { type CurrencyDisplay, MAINNET, type Network, TAV } from "./quelmont.ts";

// The application's own file.
export const DAEMON_ADVANCED = "daemon_start_advanced";
export const THEME = "theme";
export const LOCALE = "locale";
export const NETWORK = "network";
export const SET_LANGUAGE = "set_language";
export const UI_ANIMATIONS = "ui_animations";
export const SHOW_SPV_CHOICE = "show_spvchoice";
export const SHOW_TUTORIAL = "show_tutorial";
export const VISITED_TUTORIAL_TABS = "visited_tutorial_tabs";
export const SHOW_PRIVACY = "show_privacy";
export const ALLOWED_EXTERNAL_REQUESTS = "allowed_external_requests";
/**
 * Stored as whole origins, unlike ALLOWED_EXTERNAL_REQUESTS, whose entries are kinds of request.
 * LISTED_VSP_HOSTS names a subset of this list, so a host removed here has to leave that one too.
 */
export const ALLOWED_VSP_HOSTS = "allowed_vsp_hosts";
export const LISTED_VSP_HOSTS = "listed_vsp_hosts";
export const PROXY_TYPE = "proxy_type";
export const PROXY_LOCATION = "proxy_location";
/**
 * The value is a nested object: `rpc_user` and the other four credential keys stand inside it, not
 * at the top level of the file.
 */
export const REMOTE_CREDENTIALS = "remote_credentials";
export const SPV_MODE = "spv_mode";
export const SPV_CONNECT = "spv_connect";
export const TIMEZONE = "timezone";
export const LAST_HEIGHT = "last_height";
export const APPDATA = "appdata_path";
export const TREZOR_DEBUG = "trezor_debug";
export const DISABLE_HARDWARE_ACCEL = "disable_hardware_accel";
export const LN_ENABLED = "ln_enabled";
export const UPGD_RPC_TLS = "is_rpc_tls_upgraded";
export const AUTO_WALLET_LAUNCHING = "auto_wallet_launching";

// A wallet's file.
export const ENABLE_TICKET_BUYER = "enableticketbuyer";
export const CURRENCY_DISPLAY = "currency_display";
/**
 * The strings are the names stored in existing files, so their spelling must stay, with or without
 * underscores. A renamed key would leave the stored value unread under its old name.
 */
export const HIDDEN_ACCOUNTS = "hiddenaccounts";
export const DISCOVER_ACCOUNTS = "discoveraccounts";
/**
 * A wallet without a setting of its own gets 20; MAX_GAP_LIMIT gives the upper bound.
 */
export const GAP_LIMIT = "gaplimit";
/** Coins behind more unused addresses than these would be found by nobody who restores the wallet. */
export const MAX_GAP_LIMIT = 1000;
export const DISABLE_COIN_TYPE_UPGRADES = "disable_coin_type_upgrades";
export const IS_WATCH_ONLY = "iswatchonly";
/**
 * Counted in seconds, while LAST_ACCESS is in milliseconds. The same moment reads 1700000000 here
 * and 1700000000000 there, so the two can't be compared without a factor of 1000.
 */
export const CIVARA_LAST_ACCESS_TIME = "civara_last_access_time";
export const CIVARA_LAST_ACCESS_BLOCK = "civara_last_access_block";
export const TREZOR = "trezor";
export const LEDGER = "ledger";
export const ENABLE_PRIVACY = "enableprivacy";
export const LN_ACCOUNT = "ln_account";
export const LN_ADDRESS = "ln_address";
export const LN_PORT = "ln_port";
export const LN_CERTPATH = "ln_certpath";
export const LN_MACAROONPATH = "ln_macaroonpath";
export const SEND_FROM_UNMIXED = "send_from_unmixed";
export const MIXED_ACCOUNT_CFG = "mixedaccount";
export const CHANGE_ACCOUNT_CFG = "changeaccount";
export const MIXED_ACC_BRANCH = "mixedaccbranch";
export const REMEMBERED_VSP_HOST = "remembered_vsp_host";
export const LAST_ACCESS = "lastaccess";
export const USED_VSPS = "used_vsps";
export const LN_WALLET_EXISTS = "ln_wallet_exists";
/**
 * The stored key has a second "d", which the constant's name lacks; search the file for
 * `enableddex`.
 */
export const ENABLE_DEX = "enableddex";
export const DEX_READY = "dex_ready";
export const DEXWALLET_RPCUSERNAME = "dexwallet_rpcuser";
export const DEXWALLET_RPCPASSWORD = "dexwallet_rpcpass";
export const DEXWALLET_HOSTPORT = "dexwallet_host";
export const DEX_ACCOUNT = "dex_account";
export const CONFIRM_DEX_SEED = "confirm_dex_seed";
export const AUTOBUYER_SETTINGS = "autobuyer_settings";
export const NEEDS_BALLOTD_PROCESS_TICKETS = "needs_ballotd_process_tickets";
export const WALLET_CREATED_AS_NEW = "wallet_created_as_new";
export const SHOW_STAKING_WARNING = "show_staking_warning";
export const DISPLAY_WALLET_GRADIENT = "display_wallet_gradient";

// The five fields of a full node's credentials.
export const RPCUSER = "rpc_user";
export const RPCPASS = "rpc_pass";
export const RPCCERT = "rpc_cert";
export const RPCHOST = "rpc_host";
export const RPCPORT = "rpc_port";

/**
 * The computed keys work because each constant keeps its literal type; annotating one as `string`
 * would break this type. The real field names are therefore `rpc_user`, `rpc_pass` and so on,
 * unlike `rpcUser` in the command-line options.
 */
export type DaemonRpcCredentials = {
  [RPCUSER]: string;
  [RPCPASS]: string;
  /** Path of the certificate file. */
  [RPCCERT]: string;
  [RPCHOST]: string;
  /**
   * Text, not a number, just as defaultNodePort returns it: "19109" for testnet, "9109" otherwise,
   * also when its argument is omitted.
   */
  [RPCPORT]: string;
};

/** The VSP selected for a purchase, a synchronisation or the auto-buyer. */
export type SelectedVSP = { host: string; pubkey?: string };

/** A VSP that the wallet has used; writers may add fields of their own. */
export type UsedVSP = { host: string; minVspVersion?: string; ballotdversion?: string; [field: string]: unknown };

/**
 * Stored as one object or as null, so the three fields are present together or not at all.
 */
export type AutoBuyerSettings = {
  /** Atoms. */
  balanceToMaintain: number;
  /** The account's name. */
  account: string;
  maxFeePercentage: number;
};

/**
 * Maps each key string to the type of its stored value. A new key needs a constant, a field here
 * and an entry in INITIAL_VALUES; without the last, type checking fails, because only
 * LISTED_VSP_HOSTS is exempt there.
 */
export type GlobalConfig = {
  [DAEMON_ADVANCED]: boolean;
  [THEME]: string;
  [LOCALE]: string;
  [NETWORK]: Network;
  [SET_LANGUAGE]: boolean;
  [UI_ANIMATIONS]: boolean;
  [SHOW_SPV_CHOICE]: boolean;
  [SHOW_TUTORIAL]: boolean;
  /** The slides already seen of each tutorial. */
  [VISITED_TUTORIAL_TABS]: Record<string, number[]>;
  [SHOW_PRIVACY]: boolean;
  [ALLOWED_EXTERNAL_REQUESTS]: string[];
  /** With scheme, without path. */
  [ALLOWED_VSP_HOSTS]: string[];
  /** Those of them that the user never confirmed, because the public list names them. It has no default. */
  [LISTED_VSP_HOSTS]: string[];
  [PROXY_TYPE]: string | null;
  [PROXY_LOCATION]: string | null;
  /**
   * Either all five fields or an empty object, never null. A plain truthiness test can't tell them
   * apart, since `{}` is truthy too; look at a field instead.
   */
  [REMOTE_CREDENTIALS]: DaemonRpcCredentials | Record<string, never>;
  [SPV_MODE]: boolean;
  [SPV_CONNECT]: string[];
  [TIMEZONE]: "local" | "utc";
  [LAST_HEIGHT]: number;
  [APPDATA]: string;
  [TREZOR_DEBUG]: boolean;
  [DISABLE_HARDWARE_ACCEL]: boolean;
  [LN_ENABLED]: boolean;
  [UPGD_RPC_TLS]: boolean;
  [AUTO_WALLET_LAUNCHING]: boolean;
};

/**
 * The same scheme as GlobalConfig, for the file that each wallet has. Where a field allows null,
 * null is also its default and means that no value was chosen yet.
 */
export type WalletConfig = {
  [ENABLE_TICKET_BUYER]: boolean;
  [CURRENCY_DISPLAY]: CurrencyDisplay;
  [HIDDEN_ACCOUNTS]: number[];
  [DISCOVER_ACCOUNTS]: boolean;
  [GAP_LIMIT]: number;
  [DISABLE_COIN_TYPE_UPGRADES]: boolean;
  [IS_WATCH_ONLY]: boolean;
  /** Unix seconds, with a fraction. */
  [CIVARA_LAST_ACCESS_TIME]: number;
  [CIVARA_LAST_ACCESS_BLOCK]: number;
  [TREZOR]: boolean;
  [LEDGER]: boolean;
  [ENABLE_PRIVACY]: boolean;
  [LN_ACCOUNT]: number | null;
  [LN_ADDRESS]: string;
  /**
   * A number, in contrast to the full node's port, which is text. Comparing the two kinds with
   * `===` gives false even for equal digits.
   */
  [LN_PORT]: number;
  [LN_CERTPATH]: string;
  [LN_MACAROONPATH]: string;
  [SEND_FROM_UNMIXED]: boolean;
  /**
   * Test this against null, not for truthiness: 0 is a number too, and `if (value)` would treat it
   * like an account that was never set.
   */
  [MIXED_ACCOUNT_CFG]: number | null;
  [CHANGE_ACCOUNT_CFG]: number | null;
  [MIXED_ACC_BRANCH]: number | null;
  /**
   * Holds an object with the host and perhaps its public key, although the key's name speaks of a
   * host only.
   */
  [REMEMBERED_VSP_HOST]: SelectedVSP | null;
  /** Unix milliseconds. */
  [LAST_ACCESS]: number;
  /**
   * Only `host` is certain to be there. Fields beyond the three named ones are typed `unknown`, so
   * a reader has to check their type before use.
   */
  [USED_VSPS]: UsedVSP[];
  [LN_WALLET_EXISTS]: boolean;
  [ENABLE_DEX]: boolean;
  [DEX_READY]: boolean;
  [DEXWALLET_RPCUSERNAME]: string;
  [DEXWALLET_RPCPASSWORD]: string;
  [DEXWALLET_HOSTPORT]: string;
  [DEX_ACCOUNT]: string | null;
  [CONFIRM_DEX_SEED]: boolean;
  [AUTOBUYER_SETTINGS]: AutoBuyerSettings | null;
  [NEEDS_BALLOTD_PROCESS_TICKETS]: boolean;
  /**
   * Has three states: null until it is decided, then true or false. Code that tests only for
   * falsiness merges null with false.
   */
  [WALLET_CREATED_AS_NEW]: boolean | null;
  [SHOW_STAKING_WARNING]: boolean;
  /** A CSS gradient without a default: it is assigned when the wallet is first listed. */
  [DISPLAY_WALLET_GRADIENT]: string;
};

// A new file lists the keys in this order.
export const INITIAL_VALUES: Readonly<Omit<GlobalConfig, typeof LISTED_VSP_HOSTS>> = {
  [DAEMON_ADVANCED]: false,
  [THEME]: "light",
  [LOCALE]: "",
  [NETWORK]: MAINNET,
  [SET_LANGUAGE]: true,
  [UI_ANIMATIONS]: true,
  [SHOW_SPV_CHOICE]: true,
  [SHOW_TUTORIAL]: true,
  [VISITED_TUTORIAL_TABS]: {},
  [SHOW_PRIVACY]: true,
  [ALLOWED_EXTERNAL_REQUESTS]: [],
  [ALLOWED_VSP_HOSTS]: [],
  [PROXY_TYPE]: null,
  [PROXY_LOCATION]: null,
  [REMOTE_CREDENTIALS]: {},
  [SPV_MODE]: false,
  [SPV_CONNECT]: [],
  [TIMEZONE]: "local",
  [LAST_HEIGHT]: 0,
  [APPDATA]: "",
  [TREZOR_DEBUG]: false,
  [DISABLE_HARDWARE_ACCEL]: false,
  [LN_ENABLED]: false,
  [UPGD_RPC_TLS]: false,
  [AUTO_WALLET_LAUNCHING]: false,
};

/**
 * `Omit` makes the compiler demand a default for every wallet key except the gradient. `Readonly`
 * protects only the top level: the arrays for HIDDEN_ACCOUNTS and USED_VSPS are single shared
 * objects, so pushing to one in place would change the default for every later reader. Copy them
 * before changing them.
 */
export const WALLET_INITIAL_VALUE: Readonly<Omit<WalletConfig, typeof DISPLAY_WALLET_GRADIENT>> = {
  [ENABLE_TICKET_BUYER]: false,
  [CURRENCY_DISPLAY]: TAV,
  [HIDDEN_ACCOUNTS]: [],
  [DISCOVER_ACCOUNTS]: true,
  [GAP_LIMIT]: 20,
  [DISABLE_COIN_TYPE_UPGRADES]: false,
  [IS_WATCH_ONLY]: false,
  [CIVARA_LAST_ACCESS_TIME]: 0,
  [CIVARA_LAST_ACCESS_BLOCK]: 0,
  [TREZOR]: false,
  [LEDGER]: false,
  [ENABLE_PRIVACY]: true,
  [LN_ACCOUNT]: null,
  [LN_ADDRESS]: "",
  [LN_PORT]: 10009,
  [LN_CERTPATH]: "",
  [LN_MACAROONPATH]: "",
  [SEND_FROM_UNMIXED]: false,
  [MIXED_ACCOUNT_CFG]: null,
  [CHANGE_ACCOUNT_CFG]: null,
  [MIXED_ACC_BRANCH]: null,
  [REMEMBERED_VSP_HOST]: null,
  [LAST_ACCESS]: 0,
  [USED_VSPS]: [],
  [LN_WALLET_EXISTS]: false,
  [ENABLE_DEX]: false,
  [DEX_READY]: false,
  [DEXWALLET_RPCUSERNAME]: "",
  [DEXWALLET_RPCPASSWORD]: "",
  [DEXWALLET_HOSTPORT]: "",
  [DEX_ACCOUNT]: null,
  [CONFIRM_DEX_SEED]: false,
  [AUTOBUYER_SETTINGS]: null,
  [NEEDS_BALLOTD_PROCESS_TICKETS]: true,
  [WALLET_CREATED_AS_NEW]: null,
  [SHOW_STAKING_WARNING]: true,
};

/** Scheme, host and port; a host's name has at most 253 letters. */
export const MAX_VSP_ORIGIN_LENGTH = "https://".length + 253 + ":65535".length;

/** The port of a full node whose settings name none. */
export const defaultNodePort = (testnet?: boolean): string => (testnet ? "19109" : "9109");

/**
 * Only builds the object; it stores nothing and checks nothing. All five parameters are strings,
 * so the compiler won't notice swapped arguments: the certificate's path comes third, before host
 * and port. For example, ("ann", "pw", "rpc.cert", "localhost", "9109") gives `rpc_cert:
 * "rpc.cert"` and `rpc_port: "9109"`.
 */
export const setDaemonRemoteCredentials = (
  user: string,
  password: string,
  certificatePath: string,
  host: string,
  port: string,
): DaemonRpcCredentials => ({
  [RPCUSER]: user,
  [RPCPASS]: password,
  [RPCCERT]: certificatePath,
  [RPCHOST]: host,
  [RPCPORT]: port,
});
