/** The treasury's balance, and how the wallet's tickets vote on its spending. */
import { wallet } from "#app/bridge.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { getLegacyTreasuryInfo, getTreasuryInfo } from "#app/middleware/dazoruvapi.ts";
import { chainParams, dazoruvEnabled, dazoruvURL, requireVotingService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { unlockAllAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { runChange } from "../core/runChange.ts";
import { storeVote } from "./walletVotes.ts";

export const getTreasuryPolicies = (): Command => async (dispatch, getState) => {
  const asking = runRequest(dispatch, "GETTREASURY_POLICIES", async () => ({
    treasuryPoliciesResponse: (await wallet.getTreasuryPolicies(requireVotingService(getState()))).policiesList,
  }));
  await logFailure(asking);
};

export const getTSpendPolicies = (): Command => async (dispatch, getState) => {
  const asking = runRequest(dispatch, "GETTSPEND_POLICIES", async () => ({
    tspendPoliciesResponse: (await wallet.getTSpendPolicies(requireVotingService(getState()))).policiesList,
  }));
  await logFailure(asking);
};

type PolicyChange = {
  set: (service: ClientKey) => Promise<unknown>;
  /** Finds the new policy among those of the wallet. */
  find: (service: ClientKey) => Promise<unknown>;
  reload: () => Command;
};

const setPolicy =
  (
    family: "SETTREASURY_POLICY" | "SETTSPEND_POLICY",
    passphrase: string,
    { set, find, reload }: PolicyChange,
  ): Command =>
  async (dispatch, getState, session) => {
    const setting = runRequest(dispatch, family, async () => {
      const service = requireVotingService(getState());
      const change = () =>
        runChange(
          session,
          () => set(service),
          () => find(service),
        );
      const store = () => dispatch(unlockAllAcctAndExecFn(passphrase, change));
      const { vspsAnswered } = await dispatch(storeVote(passphrase, store));
      await vspsAnswered;
      runInBackground(dispatch(reload()));
      return {};
    });
    await logFailure(setting);
  };

/** Sets the vote on all spending that is signed with this treasury key. */
export const setTreasuryPolicy = (key: string, policy: string, passphrase: string): Command =>
  setPolicy("SETTREASURY_POLICY", passphrase, {
    set: (service) => wallet.setTreasuryPolicy(service, key, policy),
    find: async (service) =>
      (await wallet.getTreasuryPolicies(service)).policiesList.find(
        (known) => known.key === key && known.policy === policy,
      ),
    reload: getTreasuryPolicies,
  });

/** Sets the vote on one treasury spend, by its transaction hash. */
export const setTSpendPolicy = (hash: string, policy: string, passphrase: string): Command =>
  setPolicy("SETTSPEND_POLICY", passphrase, {
    set: (service) => wallet.setTSpendPolicy(service, hash, policy),
    find: async (service) =>
      (await wallet.getTSpendPolicies(service)).policiesList.find(
        (known) => known.hash === hash && known.policy === policy,
      ),
    reload: getTSpendPolicies,
  });

const DECIMALS = Math.log10(UNIT_DIVISOR);

/**
 * Converts the amount digit by digit: a floating-point product would not be a whole number of atoms for some amounts.
 */
const atomsOf = (coins: number): number => {
  const atoms = Number(coins.toFixed(DECIMALS).replace(".", ""));
  if (!Number.isSafeInteger(atoms)) throw new Error(`"${coins}" is no amount`);
  return atoms;
};

/**
 * Adds the balance of the treasury's former address. The answer is dropped if the user has forbidden requests to the
 * explorer meanwhile.
 */
export const getTreasuryBalance = (): Command => async (dispatch, getState) => {
  try {
    const explorer = dazoruvURL(getState());
    const legacy = await getLegacyTreasuryInfo(explorer, chainParams(getState()).TreasuryAddress);
    const legacyAtoms = atomsOf(legacy.data.tav_unspent);
    const { balance } = (await getTreasuryInfo(explorer)).data;
    if (!dazoruvEnabled(getState())) return;
    dispatch({ type: "GETTREASURY_BALANCE_SUCCESS", treasuryBalance: legacyAtoms + balance });
  } catch (error) {
    dispatch({ type: "GETTREASURY_BALANCE_FAILED", error });
  }
};

export const resetTreasuryBalance = () => ({ type: "RESET_TREASURY_BALANCE" }) as const;
