/** The client of the decentralized exchange: each step of its setup, its user, and its errors. */
import { MainNetDexServer, TestNetDexServer } from "#app/constants/dex.ts";
import type { State } from "#app/store/index.ts";
import { field, flag } from "./field.ts";
import { get } from "./fp.ts";
import { isTestNet } from "./settings.ts";

export const dexEnabled = flag("walletLoader", "dexEnabled");
export const dexReady = flag("walletLoader", "dexReady");
export const dexLacksPort = flag("walletLoader", "dexLacksPort");
/** The name of the account that the exchange uses. */
export const dexAccount = field("walletLoader", "dexAccount");
/** Whether the user has confirmed the backup of the exchange's seed. */
export const confirmDexSeed = field("walletLoader", "confirmDexSeed");
export const defaultDEXServer = (state: State) => (isTestNet(state) ? TestNetDexServer : MainNetDexServer);

export const dexActive = flag("dex", "active");
export const dexInit = flag("dex", "dexInit");
export const loggedInDex = flag("dex", "loggedIn");
export const dexOrdersOpen = field("dex", "openOrder");
/** A function that returns the seed. */
export const dexSeed = field("dex", "dexSeed");

export const startDexAttempt = flag("dex", "startAttempt");
export const enableDexAttempt = flag("dex", "enableDexAttempt");
export const checkInitDexAttempt = flag("dex", "dexCheckInitAttempt");
export const initDexAttempt = flag("dex", "initAttempt");
export const createWalletDexAttempt = flag("dex", "createWalletAttempt");
export const loginDexAttempt = flag("dex", "loginAttempt");
export const exportSeedDexAttempt = flag("dex", "exportSeedAttempt");
export const dexAccountAttempt = flag("dex", "dexAccountAttempt");
export const dexSelectAccountAttempt = flag("dex", "dexSelectAccountAttempt");

export const dexEnableError = field("dex", "enabledError");
export const initError = field("dex", "initError");
export const dexAccountError = field("dex", "dexAccountError");
export const dexLoginError = field("dex", "loginError");
export const dexLogoutError = field("dex", "logoutError");
export const userError = field("dex", "userError");

// the client's own record, whose format is not checked
export const dexUser = field("dex", "user");
export const dexConnected = (state: State) => Object.keys(get("exchanges")(dexUser(state)) ?? {}).length > 0;
/** 42 is the coin's asset id in the client. */
export const dexVAVIduridRunning = (state: State) => Boolean(get(["assets", 42, "wallet", "running"])(dexUser(state)));
