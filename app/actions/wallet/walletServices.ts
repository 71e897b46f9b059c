/**
 * Starts everything that follows the wallet's synchronisation: the daemon's remaining services, the data of the first
 * screens, and the notification streams.
 *
 * A step in the background dispatches its own failure. When a step that is awaited fails, the following ones are
 * skipped; the earlier ones keep their results.
 */
import { wallet } from "#app/bridge.ts";
import { ALLOWED_EXTERNAL_REQUESTS } from "#app/constants/config.ts";
import { EXTERNALREQUEST_CIVARA, EXTERNALREQUEST_DAZORUV } from "#app/constants/quelmont.ts";
import { nextAddress, votingService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { lockForgottenAccounts, monitorLockableAccounts } from "../accounts/accountLocks.ts";
import { getNextAddressAttempt } from "../accounts/addresses.ts";
import { getFirstBalances } from "../accounts/balances.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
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
import { getAllVSPTickets } from "../staking/feeStatuses.ts";
import { getStakeInfoAttempt, getTicketPriceAttempt } from "../staking/stakeInfo.ts";
import { discoverAvailableVSPs } from "../staking/vspListing.ts";
import { getStartupStats } from "../statistics/dailyBalances.ts";
import { findOlderTickets } from "../transactions/olderTickets.ts";
import { getStartupTransactions } from "../transactions/transactionStart.ts";
import { getNetworkAttempt } from "./networkCheck.ts";
import { getPeerInfo, publishUnminedTransactionsAttempt } from "./peers.ts";

const STARTUP_DELAY = 1000;
/** A timeout, since a missing answer must not keep a wallet from opening. */
const LISTING_TIMEOUT_MS = 5000;

/** Starts all services. A second call meanwhile returns the first one's result. */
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
  // when the services restart, the displayed account stays
  if (!nextAddress(getState())) await dispatch(getNextAddressAttempt(0));
  await dispatch(getPeerInfo());
  start(getTicketPriceAttempt());
  start(getNetworkAttempt());
  const connectingToVotes = dispatch(getVotingServiceAttempt());
  runInBackground(connectingToVotes);
  start(getAgendaServiceAttempt());
  start(getDecodeMessageServiceAttempt());
  await dispatch(getStartupWalletInfo());
  await dispatch(transactionNtfnsStart());
  await dispatch(accountNtfnsStart());
  await logFailure(dispatch(getAllVSPTickets()));
  dispatch(monitorLockableAccounts());
  const loadVotes = async () => {
    await connectingToVotes;
    if (!votingService(getState())) return;
    for (const load of [getVoteChoicesAttempt, getTreasuryPolicies, getTSpendPolicies]) start(load());
  };
  runInBackground(loadVotes());
  // a client that never answers must not keep a wallet from opening
  if (dexEnabled) start(startDex());
};

/** Loads the data of the first screens, after a short delay for the daemon to finish the earlier steps. */
export const getStartupWalletInfo = (): Command => async (dispatch, _getState, session) => {
  const start = (command: Command<unknown>) => runInBackground(dispatch(command));
  dispatch({ type: "GETSTARTUPWALLETINFO_ATTEMPT" });
  const allowed = wallet.getGlobalCfg().get<string[]>(ALLOWED_EXTERNAL_REQUESTS, []);
  await session.pause(STARTUP_DELAY);
  try {
    const counting = dispatch(getStakeInfoAttempt());
    await dispatch(getFirstBalances());
    start(lockForgottenAccounts());
    await dispatch(getStartupTransactions());
    await counting;
    await logFailure(dispatch(findOlderTickets()));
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
