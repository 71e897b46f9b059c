/** The wallet daemon's services that need no open wallet, and the page's record of the current wallet. */

import { wallet } from "#app/bridge.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { CIVARA_LAST_ACCESS_BLOCK, CIVARA_LAST_ACCESS_TIME, SHOW_STAKING_WARNING } from "#app/constants/config.ts";
import type { ClientKey, GeneratedSeed } from "#app/constants/records.ts";
import { requireSeedService } from "#app/selectors/index.ts";
import { type Command, type Dispatch, runRequest, type Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { storeChoice } from "../core/storeChoice.ts";
import { connectionOf, walletConfigOf } from "../core/walletConnection.ts";

export const loaderRequest = (): Command<ClientKey> => async (dispatch, getState) => {
  const { loader } = await runRequest(dispatch, "LOADER", async () => {
    const [isTestNet, walletName, address, port, key, cert] = connectionOf(getState());
    return { loader: await wallet.getLoader({ isTestNet, walletName, address, port, key, cert }) };
  });
  return loader;
};

/** A wallet can open without this service, so a failure is only dispatched. */
export const getWalletSeedService = (): Command => async (dispatch, getState) => {
  dispatch({ type: "GETWALLETSEEDSVC_ATTEMPT" });
  try {
    const seedService = await wallet.getSeedService(...connectionOf(getState()));
    dispatch({ type: "GETWALLETSEEDSVC_SUCCESS", seedService });
  } catch (error) {
    dispatch({ type: "GETWALLETSEEDSVC_FAILED", error });
  }
};

/** Dispatches the actions of a request for a seed. Only the caller receives the answer, never the store. */
const aboutSeed = async <Answer>(
  dispatch: Dispatch,
  family: "GENERATESEED" | "DECODESEED",
  work: () => Promise<Answer>,
): Promise<Answer> => {
  let answer: Answer | undefined;
  await runRequest(dispatch, family, async () => {
    answer = await work();
    return {};
  });
  return answer as Answer;
};

export const generateSeed = (): Command<GeneratedSeed> => (dispatch, getState) =>
  aboutSeed(dispatch, "GENERATESEED", () => wallet.generateSeed(requireSeedService(getState())));

/** Decodes a seed from words or hexadecimal text. */
export const decodeSeed =
  (typed: string): Command<{ decodedSeed: string }> =>
  (dispatch, getState) =>
    aboutSeed(dispatch, "DECODESEED", () => wallet.decodeSeed(requireSeedService(getState()), typed));

export const setSelectedWallet =
  (selectedWallet: SelectedWallet | null): Step =>
  (dispatch) => {
    dispatch({ type: "WALLET_SELECTED", selectedWallet: selectedWallet ?? undefined });
    wallet.setSelectedWallet(selectedWallet);
  };

/** The current wallet according to the main process, which remembers it when the page reloads. */
export const getSelectedWallet = (): Step<SelectedWallet | null> => (dispatch) => {
  const selectedWallet = wallet.getSelectedWallet();
  if (selectedWallet) dispatch({ type: "WALLET_SELECTED", selectedWallet });
  return selectedWallet;
};

/** If this can't be stored, the warning is shown again the next time. */
export const acceptStakingWarning = (): Step => (dispatch, getState) => {
  dispatch(storeChoice(() => walletConfigOf(getState()).set(SHOW_STAKING_WARNING, false)));
  dispatch({ type: "SET_SHOW_STAKING_WARNING", showStakingWarning: false });
};

/** Marks all current proposals as seen. Does nothing when the page is left because its wallet closes. */
export const setLastCivaraAccessTime = (): Step => (dispatch, getState) => {
  if (!getState().daemon.walletName) return;
  const timestamp = Date.now() / 1000;
  const { currentBlockHeight } = getState().grpc;
  const write = async () => {
    const config = walletConfigOf(getState());
    config.set(CIVARA_LAST_ACCESS_TIME, timestamp);
    config.set(CIVARA_LAST_ACCESS_BLOCK, currentBlockHeight);
  };
  // a full disk must not keep the user on the page
  runInBackground(write());
  dispatch({ type: "SET_CIVARA_LAST_ACCESS_SUCCESS", currentBlockHeight, timestamp });
};
