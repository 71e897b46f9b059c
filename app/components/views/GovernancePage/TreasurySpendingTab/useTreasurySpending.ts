import { setTreasuryPolicy, setTSpendPolicy } from "#app/actions/ClientActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** How the wallet's tickets vote on what the treasury spends: by the key that signs it, and on single spends. */
export const useTreasurySpending = () => {
  const dispatch = useDispatch();
  return {
    CvKeys: useSelector(selectors.chainParams).CvKeys,
    treasuryPolicies: useSelector(selectors.treasuryPolicies),
    setTreasuryPolicyRequestAttempt: useSelector(selectors.setTreasuryPolicyRequestAttempt),
    setTreasuryPolicy: (key: string, policy: string, passphrase: string) =>
      dispatch(setTreasuryPolicy(key, policy, passphrase)),
    tspendPolicies: useSelector(selectors.tspendPolicies),
    setTSpendPolicyRequestAttempt: useSelector(selectors.setTSpendPolicyRequestAttempt),
    setTspendPolicy: (hash: string, policy: string, passphrase: string) =>
      dispatch(setTSpendPolicy(hash, policy, passphrase)),
    txURLBuilder: useSelector(selectors.txURLBuilder),
  };
};
