/** The account mixer: it turns the coins of the unmixed account into mixed ones for as long as its stream is open. */

import { wallet } from "#app/bridge.ts";
import { CHANGE_ACCOUNT_CFG, MIXED_ACC_BRANCH, MIXED_ACCOUNT_CFG, SEND_FROM_UNMIXED } from "#app/constants/config.ts";
import { IMPORTED_ACCOUNT } from "#app/constants/quelmont.ts";
import { MIN_MIX_DENOMINATION_ATOMS, MIN_RELAY_FEE_ATOMS } from "#app/constants/tavrel.ts";
import { errorText, hasReason } from "#app/helpers/errors.ts";
import {
  balances,
  getAccountMixerRunning,
  getChangeAccount,
  requireMixerService,
  requireWalletService,
} from "#app/selectors/index.ts";
import type { Command, Step } from "#app/store/index.ts";
import { relockAccounts, unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { getAcctSpendableBalance } from "../accounts/balances.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { storeChoice } from "../core/storeChoice.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

export { getAccountMixerServiceAttempt } from "../core/walletServiceConnections.ts";

/** The sum that one account received from coin-join transactions. */
export type AccountCoinjoinSum = { acctIdx: number; coinjoinSum: number };

/** The smallest balance that can be mixed, in atoms. */
export const MIXING_THRESHOLD = MIN_RELAY_FEE_ATOMS + MIN_MIX_DENOMINATION_ATOMS;

const INSUFFICIENT_BALANCE = {
  id: "accountMixer.insufficientUnmixedAccountBalance",
  defaultMessage: "Insufficient unmixed account balance",
};

/** Checks whether the account holds enough to be mixed. */
export const checkUnmixedAccountBalance =
  (accountNumber: number): Command =>
  async (dispatch) => {
    const spendable = await dispatch(getAcctSpendableBalance(accountNumber));
    const isSufficient = spendable === undefined || spendable >= MIXING_THRESHOLD;
    dispatch(
      isSufficient
        ? { type: "RUNACCOUNTMIXER_SUFFICIENTBALANCE" }
        : { type: "RUNACCOUNTMIXER_NOBALANCE", error: INSUFFICIENT_BALANCE },
    );
  };

export type MixerRequest = {
  passphrase: string;
  mixedAccount: number;
  mixedAccountBranch: number;
  /** the unmixed account */
  changeAccount: number;
};

/**
 * Starts the mixer, and leaves the unmixed account unlocked for it. Resolves when it is running or has failed; never
 * rejects. A second mixer would keep running after the first was stopped, so only one may run.
 */
export const runAccountMixer =
  (request: MixerRequest): Command =>
  async (dispatch, getState, session) => {
    if (!getAccountMixerRunning(getState())) await session.once("account mixer", () => dispatch(startMixer(request)));
  };

const startMixer =
  ({ passphrase, ...request }: MixerRequest): Command =>
  async (dispatch, getState, session) => {
    const relock = () => logFailure(dispatch(relockAccounts([request.changeAccount])));
    const failed = (error: unknown) => {
      // must happen before the accounts are locked again, which skips the accounts of a running mixer
      dispatch({ type: "RUNACCOUNTMIXER_FAILED", error: errorText(error) });
      return relock();
    };
    const start = async () => {
      const mixerStreamer = await wallet.runAccountMixerRequest(requireMixerService(getState()), request);
      const mixing = new Promise<void>((resolve) => {
        session.follow(mixerStreamer, {
          data: () => resolve(),
          end: (error) => {
            resolve();
            if (error && !hasReason(error, "CANCELLED")) return runInBackground(failed(error));
            // false if `stopAccountMixer` has stopped it
            if (getState().grpc.mixerStreamer !== mixerStreamer) return;
            dispatch({ type: "STOPMIXER_SUCCESS" });
            runInBackground(relock());
          },
        });
      });
      dispatch({ type: "RUNACCOUNTMIXER_SUCCESS", mixerStreamer });
      return { mixing };
    };
    dispatch({ type: "RUNACCOUNTMIXER_ATTEMPT" });
    try {
      const { mixing } = await dispatch(unlockAcctAndExecFn(passphrase, [request.changeAccount], start, true));
      await mixing;
    } catch (error) {
      await failed(error);
    }
  };

/** Stops the mixer. With `isClosing` also clears the mixer's log, whether or not it runs. */
export const stopAccountMixer =
  (isClosing = false): Command =>
  async (dispatch, getState) => {
    if (isClosing) await wallet.cleanPrivacyLogs();
    const { mixerStreamer } = getState().grpc;
    if (!mixerStreamer) return;
    const unmixed = getChangeAccount(getState());
    dispatch({ type: "STOPMIXER_ATTEMPT" });
    try {
      mixerStreamer.cancel();
      dispatch({ type: "STOPMIXER_SUCCESS" });
      // closing the wallet locks its accounts anyway
      if (!isClosing && unmixed) await dispatch(relockAccounts([unmixed]));
    } catch (error) {
      dispatch({ type: "STOPMIXER_FAILED", error });
    }
  };

/** Toggles the value that is stored in the wallet's file. */
export const toggleAllowSendFromUnmixed = (): Step => (dispatch, getState) => {
  const config = walletConfigOf(getState());
  const allow = !config.get(SEND_FROM_UNMIXED);
  if (dispatch(storeChoice(() => config.set(SEND_FROM_UNMIXED, allow))))
    dispatch({ type: "TOGGLE_ALLOW_SEND_FROM_UNMIXED", allow });
};

export const setCoinjoinCfg =
  ({ mixedNumber, changeNumber }: { mixedNumber: number; changeNumber: number }): Step =>
  (dispatch, getState) => {
    const config = walletConfigOf(getState());
    config.set(MIXED_ACCOUNT_CFG, mixedNumber);
    config.set(CHANGE_ACCOUNT_CFG, changeNumber);
    config.set(MIXED_ACC_BRANCH, 0);
    config.set(SEND_FROM_UNMIXED, false);
    const accounts = { mixedAccount: mixedNumber, changeAccount: changeNumber, mixedAccountBranch: 0 };
    dispatch({ type: "CREATEMIXERACCOUNTS_SUCCESS", ...accounts });
  };

export const getCoinjoinOutputspByAcct =
  (): Command<AccountCoinjoinSum[] | undefined> => async (_dispatch, getState, session) => {
    const { dataList } = await session.until(wallet.getCoinjoinOutputspByAcctReq(requireWalletService(getState())));
    if (!dataList) return undefined;
    const sums = new Map(dataList.map((entry) => [entry.accountNumber, entry.coinjoinTxsSum]));
    return balances(getState())
      .filter(({ accountName }) => accountName !== IMPORTED_ACCOUNT)
      .map(({ accountNumber }) => ({ acctIdx: accountNumber, coinjoinSum: sums.get(accountNumber) ?? 0 }));
  };
