/*
 * Gathers the wallet's balance figures from the store into one object, with one selector for each
 * figure. Nothing is computed here, so a wrong amount has to be traced to its selector.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useBalance = () => ({
  spendableTotalBalance: useSelector(selectors.spendableTotalBalance),
  lockedTotalBalance: useSelector(selectors.lockedTotalBalance),
  spendableAndLockedBalance: useSelector(selectors.spendableAndLockedBalance),
  unconfirmedTotalBalance: useSelector(selectors.unconfirmedTotalBalance),
  lockedByTicketsTotalBalance: useSelector(selectors.lockedByTicketsTotalBalance),
  immatureRewardTotalBalance: useSelector(selectors.immatureRewardTotalBalance),
  immatureStakeGenerationTotalBalance: useSelector(selectors.immatureStakeGenerationTotalBalance),
});
