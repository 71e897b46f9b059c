/**
 * The steps by which a user sets the exchange up for the open wallet, in their order. Each is remembered, by the
 * wallet's settings or by the client itself, so that the exchange's page goes on at the first one that is missing.
 *
 * Every command dispatches its failure and never throws. The client may report a failure although it has done its work,
 * and then refuses to do it again; so its own state decides.
 */

import { dex } from "#app/bridge.ts";
import {
  CONFIRM_DEX_SEED,
  DEX_ACCOUNT,
  DEX_READY,
  DEXWALLET_HOSTPORT,
  DEXWALLET_RPCPASSWORD,
  DEXWALLET_RPCUSERNAME,
  ENABLE_DEX,
} from "#app/constants/config.ts";
import { EXTERNALREQUEST_DEX } from "#app/constants/quelmont.ts";
import { COIN_ASSET } from "#app/constants/tavrel.ts";
import { base64ToHex } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import { makeRandomString } from "#app/helpers/strings.ts";
import { chainParams, dexVAVIduridRunning } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { getNextAccountAttempt } from "../accounts/accountNames.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { addAllowedExternalRequest } from "../settings/savedSettings.ts";
import { closeWalletRequest } from "../wallet/walletClosing.ts";
import { callExchange } from "./exchangeCalls.ts";

const CREDENTIAL_LENGTH = 12;

/** Closes the wallet, because its daemon only listens for the client after a restart. */
export const enableDex = (): Command => async (dispatch, getState) => {
  const enabling = runRequest(dispatch, "DEX_ENABLE", async () => {
    const config = walletConfigOf(getState());
    config.set(DEXWALLET_RPCUSERNAME, makeRandomString(CREDENTIAL_LENGTH));
    // the bridge stores another random password, which the page does not know
    config.set(DEXWALLET_RPCPASSWORD, makeRandomString(CREDENTIAL_LENGTH));
    config.set(DEXWALLET_HOSTPORT, chainParams(getState()).DefaultWalletRPCListener);
    config.set(ENABLE_DEX, true);
    await dispatch(addAllowedExternalRequest(EXTERNALREQUEST_DEX));
    return {};
  });
  if (await logFailure(enabling)) runInBackground(dispatch(closeWalletRequest()));
};

/** Initialises the client with its passphrase, and with the user's seed if there is one. */
export const initDex =
  (appPassphrase: string, seed?: string): Command =>
  async (dispatch, getState) => {
    const isSeedConfirmed = getState().walletLoader.confirmDexSeed;
    const initializing = runRequest(dispatch, "DEX_INIT", async () => {
      try {
        await callExchange(getState(), () => dex.init(appPassphrase, seed));
      } catch (error) {
        const isInitialized = await logFailure(
          callExchange(getState(), () => dex.login(appPassphrase)).then(() => true),
        );
        if (!isInitialized) throw error;
      }
      return {};
    });
    if (!(await logFailure(initializing))) {
      // with another passphrase, the user can only log in
      if (await logFailure(dex.checkInit())) dispatch({ type: "DEX_CHECKINIT_SUCCESS", res: true });
      return;
    }
    if (!isSeedConfirmed) runInBackground(dispatch(exportSeedDex(appPassphrase)));
    runInBackground(dispatch(userDex()));
  };

export const loginDex =
  (appPassphrase: string): Command =>
  async (dispatch, getState) => {
    const loggingIn = runRequest(dispatch, "DEX_LOGIN", async () => {
      if (!getState().walletLoader.confirmDexSeed) runInBackground(dispatch(exportSeedDex(appPassphrase)));
      await callExchange(getState(), () => dex.login(appPassphrase));
      return {};
    });
    if (await logFailure(loggingIn)) runInBackground(dispatch(userDex()));
  };

export const exportSeedDex =
  (appPassphrase: string): Command =>
  async (dispatch, getState) => {
    const exporting = runRequest(dispatch, "DEX_EXPORT_SEED", async () => {
      const seed = base64ToHex(String(await callExchange(getState(), () => dex.exportSeed(appPassphrase))));
      return { dexSeed: () => seed };
    });
    await logFailure(exporting);
  };

export const confirmDexSeed = (): Command => async (dispatch, getState) => {
  const confirming = runRequest(dispatch, "DEX_CONFIRM_SEED", async () => {
    walletConfigOf(getState()).set(CONFIRM_DEX_SEED, true);
    return {};
  });
  await logFailure(confirming);
};

/** Creates the wallet account from which the client trades. */
export const createDexAccount =
  (passphrase: string, name: string): Command =>
  async (dispatch, getState) => {
    const creating = runRequest(dispatch, "CREATEDEXACCOUNT", async () => {
      await dispatch(getNextAccountAttempt(passphrase, name));
      walletConfigOf(getState()).set(DEX_ACCOUNT, name);
      return { dexAccount: name };
    });
    await logFailure(creating);
  };

export const selectDexAccount =
  (name: string): Command =>
  async (dispatch, getState) => {
    const selecting = runRequest(dispatch, "SELECT_DEXACCOUNT", async () => {
      walletConfigOf(getState()).set(DEX_ACCOUNT, name);
      return { dexAccount: name };
    });
    await logFailure(selecting);
  };

/** Connects the client to the open wallet, through the port that the wallet's daemon opens for it. */
export const createWalletDex =
  (passphrase: string, appPassphrase: string, account: string): Command =>
  async (dispatch, getState) => {
    const connecting = runRequest(dispatch, "DEX_CREATEWALLET", async () => {
      const { rpcUser, rpcPass, rpcListen, rpcCert } = getState().walletLoader.dexRpcSettings ?? {};
      if (!rpcUser || !rpcPass || !rpcListen || !rpcCert) throw "The wallet's daemon does not listen for DEX";
      const settings = [passphrase, appPassphrase, account, rpcUser, rpcPass, rpcListen, rpcCert] as const;
      try {
        await callExchange(getState(), () => dex.createWallet(COIN_ASSET, "vaviduridRPC", ...settings));
      } catch (error) {
        await dispatch(userDex());
        if (!dexVAVIduridRunning(getState())) throw error;
      }
      return {};
    });
    if (await logFailure(connecting)) runInBackground(dispatch(userDex()));
  };

/** Reads the client's own record of its user, which tells whether the wallet is connected. */
export const userDex = (): Command => async (dispatch, getState) => {
  const reading = runRequest(dispatch, "DEX_USER", async () => {
    const user = await callExchange(getState(), () => dex.user());
    return { user: user as Readonly<Record<string, unknown>> };
  });
  await logFailure(reading);
};

/** Opens the trading window. After the first time, the exchange's page opens it directly. */
export const launchDexWindow = (): Command => async (dispatch, getState) => {
  const launching = runRequest(dispatch, "DEX_LAUNCH_WINDOW", async () => {
    await callExchange(getState(), () =>
      dex.launchWindow(required(getState().dex.dexServerAddress, "address of the exchange")),
    );
    if (!getState().walletLoader.dexReady) {
      walletConfigOf(getState()).set(DEX_READY, true);
      dispatch({ type: "DEX_READY" });
    }
    return {};
  });
  await logFailure(launching);
};
