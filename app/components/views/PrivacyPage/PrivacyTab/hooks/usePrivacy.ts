/*
 * Connects the mixer's screens to the store. One hook reads the accounts, flags and balances by
 * selectors and wraps the mixer's commands in dispatch, so that its callers need neither. The
 * other polls the daemon's log and treats a changed text as the signal to ask for the spendable
 * balances again. Both start their work in effects, so it begins when a component that uses them
 * is mounted.
 */
import { useEffect, useState } from "react";
import {
  checkUnmixedAccountBalance,
  createNeededAccounts,
  runAccountMixer,
  stopAccountMixer,
  toggleAllowSendFromUnmixed,
} from "#app/actions/AccountMixerActions.ts";
import { getMixerAcctsSpendableBalances } from "#app/actions/accounts/balances.ts";
import { getPrivacyLogs } from "#app/actions/application/applicationLife.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { ticketBuyerCancel } from "#app/actions/staking/ticketBuyer.ts";
import { required } from "#app/helpers/required.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The mixer's selectors and commands. */
export const usePrivacy = () => {
  const dispatch = useDispatch();
  const mixedAccount = useSelector(selectors.getMixedAccount);
  const changeAccount = useSelector(selectors.getChangeAccount);
  const mixedAccountBranch = useSelector(selectors.getMixedAccountBranch);

  // Runs on mount and again when the change account is another one; as long as there is none,
  // nothing is checked.
  useEffect(() => {
    if (changeAccount) runInBackground(dispatch(checkUnmixedAccountBalance(changeAccount)));
  }, [dispatch, changeAccount]);

  return {
    mixedAccount,
    changeAccount,
    accounts: useSelector(selectors.sortedAccounts),
    accountMixerRunning: useSelector(selectors.getAccountMixerRunning),
    accountMixerError: useSelector(selectors.getAccountMixerError),
    isMixerDisabled: useSelector(selectors.getIsMixerDisabled),
    isAutoBuyerRunning: useSelector(selectors.getTicketAutoBuyerRunning),
    /** Also set while tickets are being bought. */
    getRunningIndicator: useSelector(selectors.getRunningIndicator),
    createMixerAccountAttempt: useSelector(selectors.createMixerAccountAttempt),
    isCreateAccountDisabled: useSelector(selectors.isWatchingOnly),
    allowSendFromUnmixed: useSelector(selectors.getAllowSendFromUnmixed),
    mixedAccountSpendableBalance: useSelector(selectors.getMixedAccountSpendableBalance),
    changeAccountSpendableBalance: useSelector(selectors.getChangeAccountSpendableBalance),
    defaultSpendingAccountDisregardMixedAccount: useSelector(selectors.defaultSpendingAccountDisregardMixedAccount),

    // Both accounts pass through required() only when the mixer is started, so that the hook can
    // also render before they exist. A branch that isn't set is passed as 0.
    onStartMixerAttempt: (passphrase: string) =>
      runInBackground(
        dispatch(
          runAccountMixer({
            passphrase,
            mixedAccount: required(mixedAccount, "mixed account"),
            changeAccount: required(changeAccount, "unmixed account"),
            mixedAccountBranch: mixedAccountBranch ?? 0,
          }),
        ),
      ),
    stopAccountMixer: () => runInBackground(dispatch(stopAccountMixer())),
    onDisableTicketAutoBuyer: () => runInBackground(dispatch(ticketBuyerCancel())),
    createNeededAccounts: (passphrase: string, mixedName: string, changeName: string) =>
      runInBackground(dispatch(createNeededAccounts(passphrase, mixedName, changeName))),
    // Dispatched directly, unlike the commands above, so the caller gets what the dispatch
    // returns.
    toggleAllowSendFromUnmixed: () => dispatch(toggleAllowSendFromUnmixed()),
  };
};

/**
 * Milliseconds between two reads of the log, which makes about 30 a minute.
 */
const REFRESH_MS = 2000;

/** The daemon's log about mixing, updated while it is visible, and with it the balances. */
export const useMixerLog = (): string => {
  const dispatch = useDispatch();
  const [logs, setLogs] = useState("");
  // Reads once immediately, because the timer fires for the first time only after its interval. A
  // failed read on the timer is written to the console and leaves the timer running, so the next
  // one tries again. React ignores a state that is set to an equal string, so an unchanged log
  // doesn't trigger the effect below.
  useEffect(() => {
    const refresh = () => dispatch(getPrivacyLogs()).then(setLogs);
    runInBackground(refresh());
    const timer = setInterval(() => {
      refresh().catch((error) => console.error("The mixer's log could not be read:", error));
    }, REFRESH_MS);
    return () => clearInterval(timer);
  }, [dispatch]);
  // the log reports a mix several seconds before new transactions are handled
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each change of the log
  useEffect(() => runInBackground(dispatch(getMixerAcctsSpendableBalances())), [dispatch, logs]);
  return logs;
};
