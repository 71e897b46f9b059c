/*
 * Gathers the store values and the callbacks for treasury votes in one object. The selectors are
 * hooks even inside the object literal, so none of them may become conditional.
 */
import { setTreasuryPolicy, setTSpendPolicy } from "#app/actions/ClientActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The wallet's votes on treasury spending: by the key that signs it, and on single transactions. */
export const useTreasurySpending = () => {
  const dispatch = useDispatch();
  return {
    CvKeys: useSelector(selectors.chainParams).CvKeys,
    treasuryPolicies: useSelector(selectors.treasuryPolicies),
    setTreasuryPolicyRequestAttempt: useSelector(selectors.setTreasuryPolicyRequestAttempt),
    // Votes by key and so isn't bound to a single transaction.
    setTreasuryPolicy: (key: string, policy: string, passphrase: string) =>
      dispatch(setTreasuryPolicy(key, policy, passphrase)),
    tspendPolicies: useSelector(selectors.tspendPolicies),
    setTSpendPolicyRequestAttempt: useSelector(selectors.setTSpendPolicyRequestAttempt),
    // Votes on one transaction, identified by its hash, with its own request flag.
    setTspendPolicy: (hash: string, policy: string, passphrase: string) =>
      dispatch(setTSpendPolicy(hash, policy, passphrase)),
    txURLBuilder: useSelector(selectors.txURLBuilder),
  };
};
