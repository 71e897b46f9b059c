/** The voting service providers, as far as a wallet's opening and set-up need them. */
import gte from "semver/functions/gte.js";
import valid from "semver/functions/valid.js";
import { wallet } from "#app/bridge.ts";
import { TESTNET, VSP_FEE_PROCESS_ERRORED } from "#app/constants/quelmont.ts";
import { MIN_VSP_VERSION } from "#app/constants/tavrel.ts";
import { shuffle } from "#app/helpers/arrays.ts";
import type { VSPFeeStatus } from "#app/reducers/grpc.ts";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { isTestNet, walletService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";

export { getVSPTrackedTickets } from "./trackedTickets.ts";
export { updateUsedVSPs } from "./usedVSPs.ts";

const isOutdated = (version?: string) => !valid(version) || !gte(version!, MIN_VSP_VERSION);

/** Lists the providers of the wallet's network, in a new order each time. */
export const discoverAvailableVSPs = (): Command<AvailableVSP[] | undefined> => async (dispatch, getState) => {
  dispatch({ type: "DISCOVERAVAILABLEVSPS_ATTEMPT" });
  try {
    const listed = shuffle(await wallet.getAllVSPs());
    const isOfThisNetwork = (network?: string) => (network === TESTNET) === isTestNet(getState());
    const availableVSPs = listed
      .filter(({ vspData }) => vspData && isOfThisNetwork(vspData.network))
      .map((vsp) => ({ ...vsp, label: vsp.host, value: vsp.host, outdated: isOutdated(vsp.vspData?.ballotdversion) }));
    dispatch({ type: "DISCOVERAVAILABLEVSPS_SUCCESS", availableVSPs });
    return availableVSPs;
  } catch (error) {
    dispatch({ type: "DISCOVERAVAILABLEVSPS_FAILED", error });
    return undefined;
  }
};

/** Reads which tickets are in one state of their fee, and marks those that are loaded. */
export const getVSPTicketsByFeeStatus =
  (feeStatus: VSPFeeStatus): Command<string[]> =>
  async (dispatch, getState) => {
    dispatch({ type: "GETVSPTICKETSTATUS_ATTEMPT" });
    try {
      const { ticketHashes } = await wallet.getVSPTicketsByFeeStatus(walletService(getState())!, feeStatus);
      const loaded = getState().grpc.stakeTransactions;
      const stakeTransactions = ticketHashes.flatMap((hash) => {
        const ticket = loaded.get(hash);
        return ticket && ticket.feeStatus !== feeStatus ? [{ ...ticket, feeStatus }] : [];
      });
      if (feeStatus === VSP_FEE_PROCESS_ERRORED && ticketHashes.length > 0) {
        dispatch({ type: "HASVSPTICKETSERRORED", hasVSPTicketsError: true });
      }
      dispatch({ type: "GETVSPTICKETSTATUS_SUCCESS", vspTickets: { [feeStatus]: ticketHashes }, stakeTransactions });
      return ticketHashes;
    } catch (error) {
      dispatch({ type: "GETVSPTICKETSTATUS_FAILED", error });
      throw error;
    }
  };

/** Tells the VSPs how the wallet votes. Never fails: it announces what went wrong. */
export const setBALLOTDVoteChoices =
  (_passphrase: string): Command =>
  async (dispatch) => {
    dispatch({ type: "SETBALLOTDVOTECHOICE_FAILED", error: new Error("VSPs cannot be told how to vote yet") });
  };

const notYet = () => new Error("Tickets cannot be handed to their VSP yet");

export const processManagedTickets =
  (_passphrase: string): Command =>
  async (dispatch) => {
    const error = notYet();
    dispatch({ type: "PROCESSMANAGEDTICKETS_FAILED", error });
    throw error;
  };

/** Gives its failure instead of raising it. */
export const processUnmanagedTickets =
  (_passphrase: string | undefined, _vspHost: string, _vspPubkey: string): Command<unknown> =>
  async (dispatch) => {
    const error = notYet();
    dispatch({ type: "PROCESSUNMANAGEDTICKETS_FAILED", error });
    return error;
  };
