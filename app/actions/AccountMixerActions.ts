/** The account mixer, as far as a wallet's opening, set-up and closing need it. Nothing starts a mix yet. */
import { wallet } from "#app/bridge.ts";
import { CHANGE_ACCOUNT_CFG, MIXED_ACC_BRANCH, MIXED_ACCOUNT_CFG, SEND_FROM_UNMIXED } from "#app/constants/config.ts";
import { IMPORTED_ACCOUNT } from "#app/constants/quelmont.ts";
import { balances, walletService } from "#app/selectors/index.ts";
import { announced, type Command, type Step } from "#app/store/index.ts";
import { reported } from "./reported.ts";
import { walletConfigOf } from "./walletConnection.ts";

export { getAccountMixerServiceAttempt } from "./walletServiceConnections.ts";

/** What one account received from coin-join transactions. */
export type AccountCoinjoinSum = { acctIdx: number; coinjoinSum: number };

/** Ends a mix. With `isCleaningLogs` it also empties the mixer's log, whether or not one runs. */
export const stopAccountMixer =
  (isCleaningLogs = false): Command =>
  async (dispatch, getState) => {
    if (isCleaningLogs) await wallet.cleanPrivacyLogs();
    const { mixerStreamer } = getState().grpc;
    if (!mixerStreamer) return;
    const stopping = announced(dispatch, "STOPMIXER", async () => {
      mixerStreamer.cancel();
      return {};
    });
    await reported(stopping);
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
    const { dataList } = await session.until(wallet.getCoinjoinOutputspByAcctReq(walletService(getState())!));
    if (!dataList) return undefined;
    const sums = new Map(dataList.map((entry) => [entry.accountNumber, entry.coinjoinTxsSum]));
    return balances(getState())
      .filter(({ accountName }) => accountName !== IMPORTED_ACCOUNT)
      .map(({ accountNumber }) => ({ acctIdx: accountNumber, coinjoinSum: sums.get(accountNumber) ?? 0 }));
  };
