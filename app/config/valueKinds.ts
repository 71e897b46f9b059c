/** Checks whether a value from a configuration file is of the right kind for its key. */
import * as v from "valibot";
import * as keys from "#app/constants/config.ts";
import { ATOMS, MAINNET, TAV, TESTNET } from "#app/constants/quelmont.ts";

/**
 * Removes the optional mark from each key, so a setting added to the configuration type doesn't
 * compile until it has a schema here. The schema's output must also fit the type of that setting.
 */
type Kinds<Config> = { readonly [Key in keyof Config]-?: v.GenericSchema<unknown, Config[Key]> };

const flag = v.boolean();
const text = v.string();
/**
 * Checks no range: -1 and 0.5 pass as well, also for heights, ports and account numbers.
 */
const number = v.number();
const texts = v.array(text);
const numbers = v.array(number);

/**
 * Nothing is converted: "true" is no flag. The remote credentials are either an object with all
 * five texts or an empty one. The empty case has to be strict, since a plain object schema without
 * fields would accept any object, such as credentials that lack the port.
 */
const globalKinds: Kinds<keys.GlobalConfig> = {
  [keys.DAEMON_ADVANCED]: flag,
  [keys.THEME]: text,
  [keys.LOCALE]: text,
  [keys.NETWORK]: v.picklist([MAINNET, TESTNET]),
  [keys.SET_LANGUAGE]: flag,
  [keys.UI_ANIMATIONS]: flag,
  [keys.SHOW_SPV_CHOICE]: flag,
  [keys.SHOW_TUTORIAL]: flag,
  [keys.VISITED_TUTORIAL_TABS]: v.record(text, numbers),
  [keys.SHOW_PRIVACY]: flag,
  [keys.ALLOWED_EXTERNAL_REQUESTS]: texts,
  [keys.ALLOWED_VSP_HOSTS]: texts,
  [keys.LISTED_VSP_HOSTS]: texts,
  [keys.PROXY_TYPE]: v.nullable(text),
  [keys.PROXY_LOCATION]: v.nullable(text),
  [keys.REMOTE_CREDENTIALS]: v.union([
    v.object({
      [keys.RPCUSER]: text,
      [keys.RPCPASS]: text,
      [keys.RPCCERT]: text,
      [keys.RPCHOST]: text,
      [keys.RPCPORT]: text,
    }),
    v.strictObject({}),
  ]),
  [keys.SPV_MODE]: flag,
  [keys.SPV_CONNECT]: texts,
  [keys.TIMEZONE]: v.picklist(["local", "utc"]),
  [keys.LAST_HEIGHT]: number,
  [keys.APPDATA]: text,
  [keys.TREZOR_DEBUG]: flag,
  [keys.DISABLE_HARDWARE_ACCEL]: flag,
  [keys.LN_ENABLED]: flag,
  [keys.UPGD_RPC_TLS]: flag,
  [keys.AUTO_WALLET_LAUNCHING]: flag,
};

/**
 * A nullable setting may hold null, the others may not. Lists and objects pass or fail as a whole:
 * one used host entry without a host text makes the entire list invalid. In the remembered host,
 * pubkey may be absent but not null, and further fields are allowed.
 */
const walletKinds: Kinds<keys.WalletConfig> = {
  [keys.ENABLE_TICKET_BUYER]: flag,
  [keys.CURRENCY_DISPLAY]: v.picklist([TAV, ATOMS]),
  [keys.HIDDEN_ACCOUNTS]: numbers,
  [keys.DISCOVER_ACCOUNTS]: flag,
  [keys.GAP_LIMIT]: number,
  [keys.DISABLE_COIN_TYPE_UPGRADES]: flag,
  [keys.IS_WATCH_ONLY]: flag,
  [keys.CIVARA_LAST_ACCESS_TIME]: number,
  [keys.CIVARA_LAST_ACCESS_BLOCK]: number,
  [keys.TREZOR]: flag,
  [keys.LEDGER]: flag,
  [keys.ENABLE_PRIVACY]: flag,
  [keys.LN_ACCOUNT]: v.nullable(number),
  [keys.LN_ADDRESS]: text,
  [keys.LN_PORT]: number,
  [keys.LN_CERTPATH]: text,
  [keys.LN_MACAROONPATH]: text,
  [keys.SEND_FROM_UNMIXED]: flag,
  [keys.MIXED_ACCOUNT_CFG]: v.nullable(number),
  [keys.CHANGE_ACCOUNT_CFG]: v.nullable(number),
  [keys.MIXED_ACC_BRANCH]: v.nullable(number),
  [keys.REMEMBERED_VSP_HOST]: v.nullable(v.looseObject({ host: text, pubkey: v.optional(text) })),
  [keys.LAST_ACCESS]: number,
  [keys.USED_VSPS]: v.array(v.looseObject({ host: text })),
  [keys.LN_WALLET_EXISTS]: flag,
  [keys.ENABLE_DEX]: flag,
  [keys.DEX_READY]: flag,
  [keys.DEXWALLET_RPCUSERNAME]: text,
  [keys.DEXWALLET_RPCPASSWORD]: text,
  [keys.DEXWALLET_HOSTPORT]: text,
  [keys.DEX_ACCOUNT]: v.nullable(text),
  [keys.CONFIRM_DEX_SEED]: flag,
  [keys.AUTOBUYER_SETTINGS]: v.nullable(
    v.object({ balanceToMaintain: number, account: text, maxFeePercentage: number }),
  ),
  [keys.NEEDS_BALLOTD_PROCESS_TICKETS]: flag,
  [keys.WALLET_CREATED_AS_NEW]: v.nullable(flag),
  [keys.SHOW_STAKING_WARNING]: flag,
  [keys.DISPLAY_WALLET_GRADIENT]: text,
};

/** Values of unknown keys pass: an old version stored its wallet's settings in the global file. */
const hasKind =
  (kinds: Record<string, v.GenericSchema>) =>
  (key: string, value: unknown): boolean =>
    !Object.hasOwn(kinds, key) || v.is(kinds[key], value);

/**
 * Fits the isValid option of openConfigStore, where false makes a value count as missing, so the
 * caller's fallback applies. Only a table's own keys are looked up: a key named "toString" is
 * unknown and passes, instead of finding the inherited function.
 */
export const isGlobalValue = hasKind(globalKinds);
export const isWalletValue = hasKind(walletKinds);
