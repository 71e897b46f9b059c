/**
 * Sends the wallet's vote choices to the VSPs, since they vote for it; and again after the update of a VSP that was too
 * old to understand them.
 */
import { wallet } from "#app/bridge.ts";
import { USED_VSPS, type UsedVSP } from "#app/constants/config.ts";
import type { VoteChoice } from "#app/constants/records.ts";
import type { AvailableVSP, VSPTicketsByHost } from "#app/reducers/vsp.ts";
import { allAgendas, requireWalletService, voteChoices } from "#app/selectors/index.ts";
import { type Command, runRequest, type Step } from "#app/store/index.ts";
import { unlockAllAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { holdWalletOpen } from "../core/walletChanges.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { addOwnVSPs, getUnspentUnexpiredVspTickets } from "./ownVSPs.ts";
import { updateUsedVSPs } from "./usedVSPs.ts";
import { discoverAvailableVSPs, getVSPInfo, isVSPOutdated, isVSPTimeout } from "./vspListing.ts";
import { vspFeeAccounts } from "./vspTicketFees.ts";

const ABSTAIN = "abstain";
/** How long closing the wallet or the application waits for the VSPs. */
const TELLING_TIMEOUT_MS = 15_000;

/** An unlisted VSP has no `vspData`. */
type AskedVSP = Pick<AvailableVSP, "host"> & Partial<Pick<AvailableVSP, "vspData">>;

const tellVSP =
  ({ host, vspData }: AskedVSP): Command =>
  async (dispatch, getState) => {
    const { pubkey } = await dispatch(getVSPInfo(host)).catch((error) => {
      throw isVSPTimeout(error) ? "Error: timeout exceded" : error;
    });
    if (!pubkey) throw "Error: missing pubkey";
    const state = getState();
    await wallet.setBallotdAgendaChoices(requireWalletService(state), host, pubkey, ...vspFeeAccounts(state));
    dispatch(updateUsedVSPs({ host, ...(vspData && { ballotdversion: vspData.ballotdversion }) }));
  };

/** Sends the choices to all VSPs at once, and dispatches the results. */
const tellVSPs =
  (vsps: readonly AskedVSP[]): Command =>
  async (dispatch) => {
    const outcomes = await Promise.allSettled(vsps.map((vsp) => dispatch(tellVSP(vsp))));
    const failed = vsps.flatMap(({ host }, i) => {
      const outcome = outcomes[i];
      return outcome?.status === "rejected" ? [{ host, error: outcome.reason }] : [];
    });
    for (const failure of failed) dispatch({ type: "SETBALLOTDVOTECHOICE_SINGLE_FAILED", ...failure });
    if (failed.length === 0) dispatch({ type: "SETVOTECHOICES_SUCCESS" });
    else if (failed.length < vsps.length) dispatch({ type: "SETBALLOTDVOTECHOICE_PARTIAL_SUCCESS" });
  };

/**
 * Sends the vote choices to these VSPs, or to all listed ones and those of the wallet's tickets. Returns true, even if
 * some VSPs failed; returns nothing when none was contacted, for example because of a wrong passphrase. Never throws:
 * failures are dispatched.
 */
export const setBALLOTDVoteChoices =
  (passphrase: string, vsps?: readonly AvailableVSP[]): Command<true | undefined> =>
  async (dispatch, _getState, session) => {
    const telling = logFailure(
      runRequest(dispatch, "SETBALLOTDVOTECHOICE", async () => {
        const asked = vsps ?? (await dispatch(addOwnVSPs(await dispatch(discoverAvailableVSPs()))));
        await dispatch(unlockAllAcctAndExecFn(passphrase, () => dispatch(tellVSPs(asked))));
        return {};
      }),
    );
    // nothing would send the choices again when the wallet opens the next time
    dispatch(holdWalletOpen(Promise.race([telling, session.pause(TELLING_TIMEOUT_MS)])));
    return (await telling) && true;
  };

/** The choices that differ from a VSP's default, on agendas that are still open; nothing while none are loaded. */
export const getNotAbstainVotes = (): Step<VoteChoice[] | undefined> => (_dispatch, getState) => {
  const state = getState();
  const open = new Set(
    allAgendas(state)
      .filter(({ finished }) => !finished)
      .map(({ name }) => name),
  );
  return voteChoices(state)?.filter(({ agendaId, choiceId }) => open.has(agendaId) && choiceId !== ABSTAIN);
};

/**
 * Returns the wallet's unspent tickets at VSPs that were outdated when they received the choices and have been updated
 * since. Returns null when that cannot be determined now.
 */
export const getRecentlyUpdatedUsedVSPs = (): Command<VSPTicketsByHost[] | null> => async (dispatch, getState) => {
  const used = walletConfigOf(getState()).get<UsedVSP[] | null>(USED_VSPS, null);
  if (!used) return null;
  const listed = await dispatch(discoverAvailableVSPs());
  if (!listed) return null;
  const current = new Set(listed.filter(({ outdated }) => !outdated).map(({ host }) => host));
  const updated = used.filter(
    ({ host, ballotdversion, minVspVersion }) =>
      ballotdversion && minVspVersion && isVSPOutdated(ballotdversion, minVspVersion) && current.has(host),
  );
  if (updated.length === 0) return [];
  const groups = await dispatch(getUnspentUnexpiredVspTickets());
  return groups?.filter(({ host }) => updated.some((vsp) => `https://${vsp.host}` === host)) ?? null;
};

/**
 * Sends the vote choices again to the VSPs of these tickets; VSPs that are no longer listed are skipped. Throws when
 * none was contacted; the VSPs' own failures are only dispatched.
 */
export const resendBALLOTDVoteChoices =
  (groups: readonly VSPTicketsByHost[] | null | undefined, passphrase: string): Command =>
  async (dispatch, getState) => {
    await runRequest(dispatch, "RESENDBALLOTDVOTECHOICES", async () => {
      if (!groups) throw "Invalid VSPs parameter";
      const listed = await dispatch(discoverAvailableVSPs());
      if (!listed) throw "Invalid fetching available VSPs";
      const vsps = groups.flatMap(({ host }) => listed.find((vsp) => `https://${vsp.host}` === host) ?? []);
      if (vsps.length === 0) throw "Unknown vsps";
      const wereAsked = await dispatch(setBALLOTDVoteChoices(passphrase, vsps));
      if (!wereAsked) throw getState().vsp.setBallotdVoteChoicesError;
      return {};
    });
  };
