/** The treasury's balance, and how the wallet's tickets vote on its spending. */
import { wallet } from "#app/bridge.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { getLegacyTreasuryInfo, getTreasuryInfo } from "#app/middleware/dazoruvapi.ts";
import { chainParams, dazoruvEnabled, dazoruvURL, requireVotingService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { unlockAllAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { runChange } from "../core/runChange.ts";
import { setBALLOTDVoteChoices } from "../staking/vspVoteChoices.ts";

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

/** Sets the vote on all spending that is signed with this treasury key. */
export const setTreasuryPolicy =
  (key: string, policy: string, passphrase: string): Command =>
  async (dispatch, getState, session) => {
    const setting = runRequest(dispatch, "SETTREASURY_POLICY", async () => {
      const service = requireVotingService(getState());
      const set = () =>
        runChange<unknown>(
          session,
          () => wallet.setTreasuryPolicy(service, key, policy),
          async () =>
            (await wallet.getTreasuryPolicies(service)).policiesList.find(
              (known) => known.key === key && known.policy === policy,
            ),
        );
      await dispatch(unlockAllAcctAndExecFn(passphrase, set));
      await dispatch(setBALLOTDVoteChoices(passphrase));
      runInBackground(dispatch(getTreasuryPolicies()));
      return {};
    });
    await logFailure(setting);
  };

/** Sets the vote on one treasury spend, by its transaction hash. */
export const setTSpendPolicy =
  (hash: string, policy: string, passphrase: string): Command =>
  async (dispatch, getState, session) => {
    const setting = runRequest(dispatch, "SETTSPEND_POLICY", async () => {
      const service = requireVotingService(getState());
      const set = () =>
        runChange<unknown>(
          session,
          () => wallet.setTSpendPolicy(service, hash, policy),
          async () =>
            (await wallet.getTSpendPolicies(service)).policiesList.find(
              (known) => known.hash === hash && known.policy === policy,
            ),
        );
      await dispatch(unlockAllAcctAndExecFn(passphrase, set));
      await dispatch(setBALLOTDVoteChoices(passphrase));
      runInBackground(dispatch(getTSpendPolicies()));
      return {};
    });
    await logFailure(setting);
  };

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
