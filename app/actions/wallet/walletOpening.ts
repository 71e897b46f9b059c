/** Opens the wallet in its started daemon. The error tells the start screens which passphrase to ask for. */
import { wallet } from "#app/bridge.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { WALLET_CREATED_AS_NEW } from "#app/constants/config.ts";
import { errorText, hasReason } from "#app/helpers/errors.ts";
import { isTestNet, requireLoader } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { getWalletServiceAttempt } from "../core/walletServiceConnections.ts";

/** The public passphrase is needed. */
export const OPENWALLET_INPUT = "OPENWALLET_INPUT";
/** The private passphrase is needed, to discover the accounts. */
export const OPENWALLET_INPUTPRIVPASS = "OPENWALLET_INPUTPRIVPASS";
/** The public passphrase that the user typed is wrong. */
export const OPENWALLET_FAILED_INPUT = "OPENWALLET_FAILED_INPUT";

/** The reason why a wallet did not open. `walletCreatedAsNew` marks a wallet whose creation was never finished. */
export type OpenFailure = Error & { walletCreatedAsNew?: boolean };

/** `isRetry`: the user entered the passphrase, so a wrong one gives an error of its own. */
export const openWalletAttempt =
  (publicPassphrase: string, isRetry = false, selected?: SelectedWallet): Command<true> =>
  async (dispatch, getState, session) => {
    dispatch({ type: "OPENWALLET_ATTEMPT" });
    const openFailure = (reason: unknown): OpenFailure => {
      const error: OpenFailure = new Error(errorText(reason));
      if (selected && !selected.finished) {
        const config = wallet.getWalletCfg(isTestNet(getState()), selected.value.wallet);
        error.walletCreatedAsNew = config.get<boolean | null>(WALLET_CREATED_AS_NEW, null) === true;
      }
      return error;
    };

    let isWatchingOnly: boolean;
    try {
      ({ watchingOnly: isWatchingOnly } = await session.until(
        wallet.openWallet(requireLoader(getState()), publicPassphrase),
      ));
    } catch (error) {
      if (hasReason(error, "WALLET_OPEN_ALREADY")) {
        await dispatch(getWalletServiceAttempt());
        dispatch({ type: "OPENWALLET_SUCCESS", isWatchingOnly: await wallet.getIsWatchingOnly() });
        return true;
      }
      if (hasReason(error, "WRONG_PUBLIC_PASSPHRASE")) {
        if (!isRetry) throw OPENWALLET_INPUT;
        dispatch({ type: "OPENWALLET_FAILED_INPUT", error });
        throw OPENWALLET_FAILED_INPUT;
      }
      const failure = openFailure(error);
      dispatch({ type: "OPENWALLET_FAILED", error: failure });
      throw failure;
    }

    await dispatch(getWalletServiceAttempt());
    void wallet.setIsWatchingOnly(isWatchingOnly);
    // still set if the page was reloaded before the wallet's creation was complete
    walletConfigOf(getState()).delete(WALLET_CREATED_AS_NEW);
    const { needsPassPhrase } = getState().walletLoader;
    dispatch({ type: "OPENWALLET_SUCCESS", isWatchingOnly });
    if (needsPassPhrase) throw OPENWALLET_INPUTPRIVPASS;
    return true;
  };
