/*
 * Reads both account names and the branch from the store, so that `PrivacyForm` needs no selectors
 * itself.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const usePrivacyForm = () => ({
  mixedAccountName: useSelector(selectors.getMixedAccountName),
  changeAccountName: useSelector(selectors.getChangeAccountName),
  mixedAccountBranch: useSelector(selectors.getMixedAccountBranch),
});
