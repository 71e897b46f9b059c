/*
 * Connects the staking warning to the store: the page reads whether to show it and dispatches the
 * user's acceptance.
 */
import { acceptStakingWarning } from "#app/actions/WalletLoaderActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useTicketsPage = () => {
  const dispatch = useDispatch();
  return {
    showStakingWarning: useSelector(selectors.showStakingWarning),
    onAcceptStakingWarning: () => dispatch(acceptStakingWarning()),
  };
};
