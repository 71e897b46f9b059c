/*
 * Gathers from the store whether privacy is enabled, the mixed and change account names, and the
 * Trezor flag.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const usePrivacyPage = () => ({
  privacyEnabled: useSelector(selectors.getPrivacyEnabled),
  mixedAccountName: useSelector(selectors.getMixedAccountName),
  changeAccountName: useSelector(selectors.getChangeAccountName),
  isTrezor: useSelector(selectors.isTrezor),
});
