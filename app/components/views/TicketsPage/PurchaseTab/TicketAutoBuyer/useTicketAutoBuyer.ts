/*
 * Holds the auto-buyer's settings and runs its start, stop and save. The dialog edits `entries`,
 * local state that is first filled from the store. To start, `onValidate` looks up a VSP and keeps
 * it in `vsp`, and `onStartAutoBuyer` then sends it with the passphrase, account and balance. A
 * save runs the same lookup and writes to the store only if it succeeds. Both go through
 * `findVSP`, which also sets `isValid` and `errorMsg`.
 */
import { type ReactNode, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { startTicketBuyerAttempt, ticketBuyerCancel } from "#app/actions/staking/ticketBuyer.ts";
import { getRandomVSP, saveAutoBuyerSettings, type VSPWithPubkey } from "#app/actions/VSPActions.ts";
import type { AutoBuyerEntries } from "#app/components/modals/index.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import * as selectors from "#app/selectors/index.ts";
import { WalletClosed } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/**
 * What `isComplete` guarantees. The fee may be a text, because its setter takes one.
 */
type Complete = { balanceToMaintain: { atomValue: number }; account: AccountOption; maxFeePercentage: number | string };

/** Whether all settings are complete; an empty amount is NaN. */
const isComplete = (entries: AutoBuyerEntries): entries is Complete =>
  Boolean(entries.account && Number(entries.maxFeePercentage)) && Number(entries.balanceToMaintain?.atomValue) >= 0;

/**
 * The auto-buyer uses the settings in its dialog: a copy of the stored ones, which Cancel restores. Each start picks a
 * random VSP again.
 */
export const useTicketAutoBuyer = () => {
  const dispatch = useDispatch();
  const stored: AutoBuyerEntries = {
    balanceToMaintain: useSelector(selectors.buyerBalanceToMaintain),
    account: useSelector(selectors.buyerAccount),
    maxFeePercentage: useSelector(selectors.buyerMaxFeePercentage),
  };
  const accounts = useSelector(selectors.visibleAccounts);
  // React uses `stored` only on the first render; later changes in the store reach `entries` when
  // the dialog is cancelled.
  const [entries, setEntries] = useState(stored);
  // Set only by a successful `onValidate`; a failed one leaves the previous VSP in place.
  const [vsp, setVSP] = useState<VSPWithPubkey>();
  // Null until the first lookup.
  const [isValid, setValid] = useState<boolean | null>(null);
  const [errorMsg, setErrorMsg] = useState<ReactNode>(null);
  // True once a save was refused for want of a setting or a VSP.
  const [clicked, setClicked] = useState(false);
  const [isSettingsModalVisible, setSettingsModalVisible] = useState(false);
  const [isValidationInProgress, setValidationInProgress] = useState(false);
  const notMixedAccounts = useSelector(selectors.getNotMixedAccounts);
  // The account's balance and name may have changed since it was selected, and with a mixer, only mixed coins buy tickets.
  const account = accounts.find(({ value }) => value === entries.account?.value && !notMixedAccounts.includes(value));

  // Merges into the latest entries, so two edits before the next render both survive.
  const edit = (change: AutoBuyerEntries) => setEntries((before) => ({ ...before, ...change }));

  /** Finds a VSP within the fee limit. Returns undefined if there is none, or if a setting is missing. */
  const findVSP = async (checked: AutoBuyerEntries): Promise<VSPWithPubkey | undefined> => {
    setErrorMsg(null);
    let found: VSPWithPubkey | undefined;
    // Skips the request for an empty text, 0 or NaN: `Number("")` is 0.
    if (Number(checked.maxFeePercentage)) {
      setValid(true);
      try {
        found = await dispatch(getRandomVSP(checked.maxFeePercentage ?? 0));
      } catch (error) {
        // A closed wallet ends the whole flow. Other errors become a message and count as no VSP.
        if (error instanceof WalletClosed) throw error;
        setErrorMsg(errorMessage(error));
      }
    }
    // A found VSP is not enough. With a fee of 5 and an empty balance, `NaN >= 0` is false, so the
    // result is undefined and `isValid` becomes false. A balance of 0 passes.
    const vspInUse = isComplete(checked) ? found : undefined;
    setValid(Boolean(vspInUse));
    return vspInUse;
  };

  return {
    ...entries,
    account,
    setBalanceToMaintain: (balanceToMaintain: { atomValue: number }) => edit({ balanceToMaintain }),
    setAccount: (picked: AccountOption) => edit({ account: picked }),
    setMaxFeePercentage: (maxFeePercentage: string) => edit({ maxFeePercentage }),
    isRunning: useSelector(selectors.getTicketAutoBuyerRunning),
    isGetVSPAttempt: useSelector(selectors.isGetVSPAttempt),
    notMixedAccounts,
    getRunningIndicator: useSelector(selectors.getRunningIndicator),
    isWatchingOnly: useSelector(selectors.isWatchingOnly),
    isValidationInProgress,
    isSettingsModalVisible,
    clicked,
    isValid,
    errorMsg,
    vspHost: vsp?.host,

    showSettingsModal: () => setSettingsModalVisible(true),
    hideSettingsModal: () => {
      setEntries(stored);
      setClicked(false);
      setErrorMsg(null);
      setSettingsModalVisible(false);
    },
    /** Opens the settings first if any of them is missing. */
    onValidate: async (): Promise<boolean> => {
      setValidationInProgress(true);
      try {
        // Takes the looked-up `account` over the one in `entries`, so one that is now hidden or
        // not mixed counts as missing.
        const found = await findVSP({ ...entries, account });
        if (found) setVSP(found);
        else setSettingsModalVisible(true);
        return Boolean(found);
      } finally {
        // Also runs when `findVSP` rethrows, so the switch does not stay loading.
        setValidationInProgress(false);
      }
    },
    onStartAutoBuyer: (passphrase: string) => {
      // The balance, account and VSP used here are those that `onValidate` checked, so it must
      // have succeeded first.
      const { atomValue } = required(entries.balanceToMaintain, "balance to maintain");
      const buyer = required(account, "account of the auto-buyer");
      runInBackground(dispatch(startTicketBuyerAttempt(passphrase, buyer, atomValue, required(vsp, "VSP"))));
    },
    onStopAutoBuyer: () => runInBackground(dispatch(ticketBuyerCancel())),
    onSaveAutoBuyerSettings: async (edited: AutoBuyerEntries) => {
      const found = await findVSP(edited);
      // A found VSP already implies complete settings; the second check narrows the type for the
      // lines below.
      if (!found || !isComplete(edited)) return setClicked(true);
      dispatch(saveAutoBuyerSettings(edited.balanceToMaintain, edited.account, edited.maxFeePercentage));
      setSettingsModalVisible(false);
    },
  };
};
