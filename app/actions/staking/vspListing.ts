/** The list of voting service providers, and the information that each of them publishes, above all its public key. */
import lt from "semver/functions/lt.js";
import valid from "semver/functions/valid.js";
import { wallet } from "#app/bridge.ts";
import { TESTNET } from "#app/constants/quelmont.ts";
import { MIN_VSP_VERSION } from "#app/constants/tavrel.ts";
import { shuffle } from "#app/helpers/arrays.ts";
import type { VSPInfo } from "#app/helpers/serviceAnswers.ts";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { getAvailableVSPs, getVSPInfoTimeoutTime, isTestNet } from "#app/selectors/index.ts";
import { type Command, type Session, WalletClosed } from "#app/store/index.ts";

/** The error when a VSP does not answer in time; `vspHost` includes its scheme. */
type VSPTimeout = { isTimeout: true; vspHost: string };

export const isVSPTimeout = (error: unknown): error is VSPTimeout =>
  typeof error === "object" && error !== null && "isTimeout" in error;

/** An unreadable version counts as missing. */
export const isVSPOutdated = (version: string | undefined, minimum: string): boolean =>
  !version || !valid(version) || lt(version, minimum);

/** Lists the providers of the wallet's network, in random order. Returns nothing after a failure. */
export const discoverAvailableVSPs = (): Command<AvailableVSP[] | undefined> => async (dispatch, getState) => {
  dispatch({ type: "DISCOVERAVAILABLEVSPS_ATTEMPT" });
  try {
    const listed = shuffle(await wallet.getAllVSPs());
    const isOfThisNetwork = (network?: string) => (network === TESTNET) === isTestNet(getState());
    const availableVSPs = listed
      .filter(({ vspData }) => vspData && isOfThisNetwork(vspData.network))
      .map((vsp) => ({
        ...vsp,
        label: vsp.host,
        value: vsp.host,
        outdated: isVSPOutdated(vsp.vspData.ballotdversion, MIN_VSP_VERSION),
      }));
    dispatch({ type: "DISCOVERAVAILABLEVSPS_SUCCESS", availableVSPs });
    return availableVSPs;
  } catch (error) {
    dispatch({ type: "DISCOVERAVAILABLEVSPS_FAILED", error });
    return undefined;
  }
};

/** Resolves with the answer, or rejects with `late` after the timeout. */
const inTime = <T>(session: Session, limitMs: number, answer: Promise<T>, late: VSPTimeout): Promise<T> =>
  new Promise((resolve, reject) => {
    const stop = session.after(limitMs, () => reject(late));
    answer.then(resolve, reject).finally(stop);
  });

/**
 * Requests a VSP's information; if the host is not listed, the user is asked for permission first. Rejects with the
 * bridge's error or a `VSPTimeout`.
 */
export const getVSPInfo =
  (host: string): Command<VSPInfo> =>
  async (dispatch, _getState, session) => {
    const vspHost = `https://${host}`;
    dispatch({ type: "GETVSP_ATTEMPT" });
    try {
      // no timeout while the user decides
      await wallet.allowVSPHost(vspHost);
      const info = await inTime(session, getVSPInfoTimeoutTime(), wallet.getVSPInfo(vspHost), {
        isTimeout: true,
        vspHost,
      });
      dispatch({ type: "GETVSP_SUCCESS", host, info });
      return info.data;
    } catch (error) {
      dispatch({ type: "GETVSP_FAILED", error });
      throw error;
    }
  };

/** Returns the VSP with its public key, or nothing when it has none. */
export const withPubkey =
  <VSP extends { host: string; pubkey?: string }>(vsp: VSP): Command<(VSP & { pubkey: string }) | undefined> =>
  async (dispatch) => {
    if (vsp.pubkey) return { ...vsp, pubkey: vsp.pubkey };
    try {
      const { pubkey } = await dispatch(getVSPInfo(vsp.host));
      return pubkey ? { ...vsp, pubkey } : undefined;
    } catch (error) {
      if (error instanceof WalletClosed) throw error;
      return undefined;
    }
  };

export type VSPWithPubkey = AvailableVSP & { pubkey: string };

/** Reloads the list of VSPs, and returns those whose public key is known. */
export const getVSPsPubkeys = (): Command<VSPWithPubkey[]> => async (dispatch) => {
  dispatch({ type: "GETAVAILABLEVSP_ATTEMPT" });
  const listed = await dispatch(discoverAvailableVSPs());
  if (!listed) {
    dispatch({ type: "GETVSPSPUBKEYS_FAILED", error: new Error("INVALID_VSPS") });
    throw "INVALID_VSPS";
  }
  const answers = await Promise.all(listed.map((vsp) => dispatch(withPubkey(vsp))));
  const availableVSPsPubkeys = answers.filter((vsp) => vsp !== undefined);
  dispatch({ type: "GETVSPSPUBKEYS_SUCCESS", availableVSPsPubkeys });
  return availableVSPsPubkeys;
};

/** Picks a random VSP whose fee, in percent, is not above the limit. Skips outdated VSPs. */
export const getRandomVSP =
  (maxFeePercentage: number | string): Command<VSPWithPubkey> =>
  async (dispatch, getState) => {
    const listed = getAvailableVSPs(getState());
    if (!listed?.length) throw new Error("The available VSPs list is empty.");
    const current = listed.filter(({ outdated }) => !outdated);
    const limit = Number.parseFloat(String(maxFeePercentage));
    // what the VSP itself says counts more than the list, and an unknown fee may be above the limit
    const feeOf = ({ host, vspData }: AvailableVSP) =>
      getState().vsp.vspFees[host] ?? vspData.feepercentage ?? Number.POSITIVE_INFINITY;
    const findCandidates = () => {
      const candidates = current.filter((vsp) => feeOf(vsp) <= limit);
      if (candidates.length > 0) return candidates;
      const fees = current.map(feeOf).filter((fee) => fee > 0 && Number.isFinite(fee));
      const minimum = fees.length > 0 ? ` (Minimum is currently ${Math.min(...fees)}%)` : "";
      throw new Error(`No VSPs available for that fee rate.${minimum}`);
    };
    for (const candidate of shuffle(findCandidates())) {
      const vsp = await dispatch(withPubkey(candidate));
      if (vsp && feeOf(vsp) <= limit) return vsp;
    }
    // the answers may have shown that all of them charge more
    findCandidates();
    throw new Error("Fetching VSP info failed.");
  };
