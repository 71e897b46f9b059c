/** The client of the decentralized exchange: each step of its setup, and whether the user is logged in. */

import type { ControlPayloads } from "./control.ts";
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

/** A function that returns a secret, so that no log or state inspector can show it. */
export type Secret = () => string;

/**
 * Everything sits under `wallet`, so slice resets all of it on CLOSEWALLET_SUCCESS,
 * CLOSEWALLET_FAILED and SESSION_OPENED; nothing about the client carries over to the next wallet.
 * The error fields are `unknown` because the rows store the error as dispatched, not a text made
 * from it.
 */
const fields = {
  application: {},
  wallet: {
    startAttempt: false,
    active: false,
    /** host and port of the client's own trading page */
    dexServerAddress: none<string>(),
    enableDexAttempt: false,
    enabledError: none<unknown>(),
    dexCheckInitAttempt: false,
    /** the client has been initialised with its passphrase */
    dexInit: none<boolean>(),
    initAttempt: false,
    initError: none<unknown>(),
    loggedIn: false,
    loginAttempt: false,
    loginError: none<unknown>(),
    logoutError: none<unknown>(),
    /** the last logout was refused because of active orders */
    openOrder: false,
    createWalletAttempt: false,
    user: none<Readonly<Record<string, unknown>>>(),
    userError: none<unknown>(),
    dexAccountAttempt: false,
    dexAccountError: none<unknown>(),
    dexSelectAccountAttempt: false,
    exportSeedAttempt: false,
    /** set only while it is shown for confirmation */
    dexSeed: none<Secret>(),
  },
};

export type DexState = StateOf<typeof fields>;

/**
 * `Requests` declares three payloads for each family, and the intersection below adds the fields
 * that some of them carry. Families without a row, such as DEX_LAUNCH_WINDOW, are declared here
 * but change no field of this slice.
 */
export type DexPayloads = Requests<
  | "DEX_ENABLE"
  | "DEX_LOGIN"
  | "DEX_CREATEWALLET"
  | "DEX_INIT"
  | "CREATEDEXACCOUNT"
  | "SELECT_DEXACCOUNT"
  | "DEX_CONFIRM_SEED"
  | "DEX_LAUNCH_WINDOW"
  | "DEX_SETWALLET_PASSWORD"
  | "DEX_STARTUP"
> & {
  DEX_STARTUP_ATTEMPT: Bare;
  DEX_STARTUP_SUCCESS: { serverAddress: string };
  DEX_STOPPED: Bare;
  DEX_USER_ATTEMPT: Bare;
  DEX_USER_SUCCESS: { user: Readonly<Record<string, unknown>> };
  DEX_USER_FAILED: Failure;
  DEX_CHECKINIT_ATTEMPT: Bare;
  DEX_CHECKINIT_SUCCESS: { res: boolean };
  DEX_CHECKINIT_FAILED: Failure;
  DEX_LOGOUT_ATTEMPT: Bare;
  DEX_LOGOUT_SUCCESS: Bare;
  DEX_LOGOUT_FAILED: Failure & { openOrder?: boolean };
  DEX_EXPORT_SEED_ATTEMPT: Bare;
  DEX_EXPORT_SEED_SUCCESS: { dexSeed: Secret };
  DEX_EXPORT_SEED_FAILED: Failure;
};

/**
 * The key has to be present with the value undefined: a row that merely left `dexSeed` out would
 * keep the old seed in the state.
 */
const NO_SEED = { dexSeed: undefined };

export const dex = slice(fields, {
  DEX_STARTUP_ATTEMPT: { startAttempt: true, active: false },
  // The address outlives the client: DEX_STOPPED and a new attempt clear `active` but not
  // `dexServerAddress`, so only the two together tell that the page can be reached.
  DEX_STARTUP_SUCCESS: ({ serverAddress }) => ({
    startAttempt: false,
    active: true,
    dexServerAddress: serverAddress,
  }),
  DEX_STARTUP_FAILED: { startAttempt: false },
  DEX_STOPPED: { startAttempt: false, active: false },

  DEX_ENABLE_ATTEMPT: { enableDexAttempt: true, enabledError: undefined },
  DEX_ENABLE_SUCCESS: { enableDexAttempt: false, enabledError: undefined },
  DEX_ENABLE_FAILED: ({ error }) => ({ enableDexAttempt: false, enabledError: error }),
  DEX_CHECKINIT_ATTEMPT: { dexCheckInitAttempt: true },
  // `dexInit` is undefined until the first check ends, then holds the client's answer. A failed
  // check stores false, the same value as a client that answered it has no passphrase yet.
  DEX_CHECKINIT_SUCCESS: ({ res }) => ({ dexCheckInitAttempt: false, dexInit: res }),
  DEX_CHECKINIT_FAILED: { dexCheckInitAttempt: false, dexInit: false },
  DEX_INIT_ATTEMPT: { initAttempt: true, initError: undefined },
  DEX_INIT_SUCCESS: { initAttempt: false, dexInit: true, loggedIn: true },
  DEX_INIT_FAILED: ({ error }) => ({ initAttempt: false, initError: error }),

  DEX_LOGIN_ATTEMPT: { loginAttempt: true, loggedIn: false, loginError: undefined },
  DEX_LOGIN_SUCCESS: { loginAttempt: false, loggedIn: true, loginError: undefined },
  // The attempt has already set `loggedIn` to false, so a failed login leaves the user logged out
  // even if they were logged in before it.
  DEX_LOGIN_FAILED: ({ error }) => ({ loginAttempt: false, loggedIn: false, loginError: error }),
  DEX_LOGOUT_ATTEMPT: { logoutError: undefined, openOrder: false },
  DEX_LOGOUT_SUCCESS: { loggedIn: false, logoutError: undefined, openOrder: false },
  // `loggedIn` is not named, so a refused logout leaves the user logged in. With `openOrder: true`
  // in the payload both the flag and the error are set; without it the flag becomes false. Hiding
  // the modal later clears the flag alone, and `logoutError` stays until the next attempt.
  DEX_LOGOUT_FAILED: ({ error, openOrder = false }) => ({ openOrder, logoutError: error }),
  // the user has read the reason, and the next attempt asks the client again
  HIDE_CANTCLOSE_MODAL: { openOrder: false },
  DEX_USER_ATTEMPT: { user: undefined, userError: undefined },
  DEX_USER_SUCCESS: ({ user }) => ({ user, userError: undefined }),
  DEX_USER_FAILED: ({ error }) => ({ userError: error }),

  ...request("DEX_CREATEWALLET", "createWalletAttempt"),
  CREATEDEXACCOUNT_ATTEMPT: { dexAccountAttempt: true, dexAccountError: undefined },
  CREATEDEXACCOUNT_SUCCESS: { dexAccountAttempt: false, dexAccountError: undefined },
  // Keeps the error as dispatched, whereas a row made by `request` would store the text that
  // `errorText` returns. The two `request` calls beside these rows name no error field, so their
  // failures only end the running flag.
  CREATEDEXACCOUNT_FAILED: ({ error }) => ({ dexAccountAttempt: false, dexAccountError: error }),
  ...request("SELECT_DEXACCOUNT", "dexSelectAccountAttempt"),

  DEX_EXPORT_SEED_ATTEMPT: { exportSeedAttempt: true, ...NO_SEED },
  // The only row that stores a seed. It stays until it is confirmed, whether that succeeds or
  // fails, until another export starts or fails, or until the wallet's fields are reset.
  DEX_EXPORT_SEED_SUCCESS: ({ dexSeed }) => ({ exportSeedAttempt: false, dexSeed }),
  DEX_EXPORT_SEED_FAILED: { exportSeedAttempt: false, ...NO_SEED },
  DEX_CONFIRM_SEED_ATTEMPT: {},
  DEX_CONFIRM_SEED_SUCCESS: NO_SEED,
  DEX_CONFIRM_SEED_FAILED: NO_SEED,
} satisfies Rules<DexState, DexPayloads & Pick<ControlPayloads, "HIDE_CANTCLOSE_MODAL">>);
