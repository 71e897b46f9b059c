/*
 * Assembles what the purchase form shows and does. Two private hooks settle the defaults, one for
 * the account and one for the VSP, and the main hook joins them with prices, flags and setters.
 * The setters dispatch to the store, and the next render reads the new value back; the only local
 * state marks a submission in progress. A purchase needs an account and a VSP with its public key,
 * which `buy` demands before it dispatches.
 */
import { isEqual } from "es-toolkit";
import { useEffect, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { purchaseTicketsAttempt } from "#app/actions/staking/ticketPurchase.ts";
import { discoverAvailableVSPs, setRememberedVspHost } from "#app/actions/VSPActions.ts";
import type { SelectedVSP } from "#app/constants/config.ts";
import { required } from "#app/helpers/required.ts";
import { useSettings } from "#app/hooks/index.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The account for the purchase: the selected one, the default one, or else the first in the picker. */
const useBuyingAccount = (): AccountOption | undefined => {
  const chosen = useSelector(selectors.selectedAccountForTicketPurchase);
  const usual = useSelector(selectors.defaultSpendingAccount);
  const mixedAccount = useSelector(selectors.getMixedAccount);
  const visible = useSelector(selectors.visibleAccounts);
  const spending = useSelector(selectors.spendingAccounts);
  // With a mixed account, that account is the only one offered, so an earlier choice of another
  // falls through to `offered[0]`. If it is not among the visible ones, the list is empty and the
  // hook returns undefined. The choice is matched by name, the default by value.
  const offered = mixedAccount ? visible.filter(({ value }) => value === mixedAccount) : spending;
  return (
    offered.find(({ name }) => name === chosen) ?? offered.find(({ value }) => value === usual?.value) ?? offered[0]
  );
};

/** The selected VSP, or else the remembered one, whose key still has to be loaded. */
const useVSPInUse = (): SelectedVSP | undefined => {
  const dispatch = useDispatch();
  const selected = useSelector(selectors.selectedVSP);
  const remembered = useSelector(selectors.getRememberedVspHost);
  const listed = useSelector(selectors.getAvailableVSPs);
  // A remembered VSP is outdated only if the list says so. It stays in use while the list is
  // absent or lacks its host.
  const isOutdated =
    !selected && remembered && listed?.some(({ host, outdated }) => host === remembered.host && outdated);
  // Forgets the outdated host in an effect, because a render must not dispatch. The return below
  // already ignores it in the same render.
  useEffect(() => {
    if (isOutdated) dispatch(setRememberedVspHost(null));
  }, [isOutdated, dispatch]);
  // A selection wins over the remembered VSP, which comes back with its host alone; `buy` needs a
  // `pubkey` as well.
  if (selected) return selected;
  return remembered && !isOutdated ? { host: remembered.host } : undefined;
};

/** The form for the next purchase, which is kept while the wallet is open. */
export const usePurchaseTab = () => {
  const dispatch = useDispatch();
  const { isVSPListingEnabled } = useSettings();
  const availableVSPs = useSelector(selectors.getAvailableVSPs);
  const rememberedVspHost = useSelector(selectors.getRememberedVspHost);
  // The stored selection without the fallback. `setVSP` compares with this and not with `vsp`, so
  // picking the remembered host still gets stored.
  const selected = useSelector(selectors.selectedVSP);
  const vsp = useVSPInUse();
  const account = useBuyingAccount();
  const reportedFees = useSelector(selectors.getVSPFees);
  const numTicketsToBuy = useSelector(selectors.numVSPicketsToBuy);
  const ticketPrice = useSelector(selectors.ticketPrice);
  const isPurchasing = useSelector(selectors.purchaseTicketsRequestAttempt);
  /** True from the passphrase on: unlocking the accounts may take a while, and a second click must not buy twice. */
  const [isSubmitted, setSubmitted] = useState(false);

  const buy = async (passphrase: string) => {
    // These checks come before the flag is set, so a failure here does not leave the form loading.
    const { host, pubkey } = required(vsp, "VSP");
    const chosen = { host, pubkey: required(pubkey, "public key of the VSP") };
    const buyer = required(account, "account that buys");
    setSubmitted(true);
    try {
      // The field may hold an empty text, which `Number` turns into 0.
      await dispatch(purchaseTicketsAttempt(passphrase, buyer, Number(numTicketsToBuy), chosen));
    } finally {
      // Runs after a failure too, such as a wrong passphrase, so that the user can try again.
      setSubmitted(false);
    }
  };

  // `isLoading` joins the local flag with the store's, which outlasts a form that is unmounted
  // during a purchase. `availableVSPs` is an empty array while the listing is off or not loaded,
  // so callers can iterate over it at once.
  return {
    spvMode: useSelector(selectors.isSPV),
    blocksNumberToNextTicket: useSelector(selectors.blocksNumberToNextTicket),
    isWatchingOnly: useSelector(selectors.isWatchingOnly),
    mixedAccount: useSelector(selectors.getMixedAccount),
    changeAccount: useSelector(selectors.getChangeAccount),
    notMixedAccounts: useSelector(selectors.getNotMixedAccounts),
    ticketAutoBuyerRunning: useSelector(selectors.getTicketAutoBuyerRunning),
    isLoading: isPurchasing || isSubmitted,
    ticketPrice,
    isVSPListingEnabled,
    availableVSPs: (isVSPListingEnabled && availableVSPs) || [],
    rememberedVspHost,
    vsp,
    /** The fee in percent that the VSP itself reported: a VSP that the user typed is in no list. */
    reportedFee: vsp && reportedFees[vsp.host],
    account,
    numTicketsToBuy,

    setAccount: (option: AccountOption) => dispatch({ type: "SET_ACCOUNT_FOR_TICKET_PURCHASE", account: option }),
    setVSP: (selectedVSP: SelectedVSP | undefined) => {
      // Compares by content, so a new object with the same fields causes no update of the store.
      if (!isEqual(selectedVSP, selected)) dispatch({ type: "SET_SELECTED_VSP", selectedVSP });
    },
    setNumTicketsToBuy: (numVSPicketsToBuy: number | "") =>
      dispatch({ type: "SET_NUM_TICKETS_TO_BUY", numVSPicketsToBuy }),
    // Forgets the remembered host, whichever VSP is in use; if there is none, remembers the VSP in
    // use.
    toggleRememberVspHostCheckBox: () => dispatch(setRememberedVspHost(rememberedVspHost ? null : (vsp ?? null))),
    onVSPListingEnabled: () => runInBackground(dispatch(discoverAvailableVSPs())),
    onPurchaseTicket: (passphrase: string) => runInBackground(buy(passphrase)),
  };
};

export type Purchase = ReturnType<typeof usePurchaseTab>;
