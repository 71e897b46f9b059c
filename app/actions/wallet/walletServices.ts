/**
 * What starts once the wallet has synchronised: the remaining services of its daemon, the data that the first screens
 * show, and the streams that keep them fresh.
 *
 * A step that is only started tells of its own failure. One that is waited for ends the rest when it fails; what was done
 * before stays.
 */
import { wallet } from "#app/bridge.ts";
import { ALLOWED_EXTERNAL_REQUESTS } from "#app/constants/config.ts";
import {
  EXTERNALREQUEST_CIVARA,
  EXTERNALREQUEST_DAZORUV,
  VSP_FEE_PROCESS_CONFIRMED,
  VSP_FEE_PROCESS_ERRORED,
  VSP_FEE_PROCESS_PAID,
  VSP_FEE_PROCESS_STARTED,
} from "#app/constants/quelmont.ts";
import { nextAddress } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { monitorLockableAccounts } from "../accounts/accountLocks.ts";
import { getNextAddressAttempt } from "../accounts/addresses.ts";
import { getAccountsAttempt } from "../accounts/balances.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import {
  getDecodeMessageServiceAttempt,
  getTicketBuyerServiceAttempt,
  getVotingServiceAttempt,
} from "../core/walletServiceConnections.ts";
import { startDex } from "../exchange/exchangeClient.ts";
import { getAgendaServiceAttempt, getAllAgendasAttempt, getVoteChoicesAttempt } from "../governance/agendas.ts";
import { getTokenAndInitialBatch } from "../governance/proposals.ts";
import { getTreasuryBalance, getTreasuryPolicies, getTSpendPolicies } from "../governance/treasury.ts";
import { checkLnWallet } from "../lightning/lightningNode.ts";
import { accountNtfnsStart } from "../notifications/accountNotifications.ts";
import { transactionNtfnsStart } from "../notifications/transactionNotifications.ts";
import { getAccountMixerServiceAttempt } from "../privacy/accountMixer.ts";
import { discoverAvailableVSPs } from "../staking/vspListing.ts";
import { getVSPTicketsByFeeStatus } from "../staking/vspTicketFees.ts";
import { getStartupStats } from "../statistics/dailyBalances.ts";
import { getStakeInfoAttempt, getTicketPriceAttempt } from "../tickets/stakeInfo.ts";
import { findOlderTickets } from "../transactions/olderTickets.ts";
import { getStartupTransactions } from "../transactions/transactionStart.ts";
import { getNetworkAttempt } from "./networkCheck.ts";
import { getPeerInfo, publishUnminedTransactionsAttempt } from "./peers.ts";

const STARTUP_DELAY = 1000;
/** A listing that never comes must not keep a wallet from opening. */
const LISTING_TIMEOUT_MS = 5000;

/** Starts everything once at a time: whoever asks again meanwhile gets the same outcome. */
export const startWalletServices = (): Command => (dispatch, _getState, session) =>
  session.once("startWalletServices", async () => {
    dispatch({ type: "STARTWALLETSERVICE_ATTEMPT" });
    try {
      await dispatch(startWalletServicesTrigger());
    } catch (error) {
      dispatch({ type: "STARTWALLETSERVICE_FAILED", error });
      throw error;
    }
    dispatch({ type: "STARTWALLETSERVICE_SUCCESS" });
  });

export const startWalletServicesTrigger = (): Command => async (dispatch, getState, session) => {
  const start = (command: Command<unknown>) => runInBackground(dispatch(command));
  const { privacyEnabled, dexEnabled } = getState().walletLoader;
  start(getTicketBuyerServiceAttempt());
  if (privacyEnabled) start(getAccountMixerServiceAttempt());
  await Promise.race([dispatch(discoverAvailableVSPs()), session.pause(LISTING_TIMEOUT_MS)]);
  // when everything starts again, the account on display stays
  if (!nextAddress(getState())) await dispatch(getNextAddressAttempt(0));
  await dispatch(getPeerInfo());
  start(getTicketPriceAttempt());
  start(getNetworkAttempt());
  start(getVotingServiceAttempt());
  start(getAgendaServiceAttempt());
  start(getDecodeMessageServiceAttempt());
  await dispatch(getStartupWalletInfo());
  await dispatch(transactionNtfnsStart());
  await dispatch(accountNtfnsStart());
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_ERRORED));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_STARTED));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_PAID));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_CONFIRMED));
  start(getVoteChoicesAttempt());
  dispatch(monitorLockableAccounts());
  start(getTreasuryPolicies());
  start(getTSpendPolicies());
  // a client that never answers must not keep a wallet from opening
  if (dexEnabled) start(startDex());
};

/** Loads what the first screens show, a moment after the daemon has become busy with the steps before. */
export const getStartupWalletInfo = (): Command => async (dispatch, _getState, session) => {
  const start = (command: Command<unknown>) => runInBackground(dispatch(command));
  dispatch({ type: "GETSTARTUPWALLETINFO_ATTEMPT" });
  const allowed = wallet.getGlobalCfg().get<string[]>(ALLOWED_EXTERNAL_REQUESTS, []);
  await session.pause(STARTUP_DELAY);
  try {
    const counting = dispatch(getStakeInfoAttempt());
    await dispatch(getAccountsAttempt(true));
    await dispatch(getStartupTransactions());
    await counting;
    await dispatch(findOlderTickets());
  } catch (error) {
    dispatch({ type: "GETSTARTUPWALLETINFO_FAILED", error });
    throw error;
  }
  // the first screen need not wait for its charts
  start(getStartupStats());
  start(publishUnminedTransactionsAttempt());
  if (allowed.includes(EXTERNALREQUEST_DAZORUV)) {
    start(getTreasuryBalance());
    start(getAllAgendasAttempt());
  }
  if (allowed.includes(EXTERNALREQUEST_CIVARA)) start(getTokenAndInitialBatch());
  start(checkLnWallet());
  dispatch({ type: "GETSTARTUPWALLETINFO_SUCCESS" });
};
