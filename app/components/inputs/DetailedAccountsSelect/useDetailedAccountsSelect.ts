/*
 * Reads the account numbers by which DetailedAccountsSelect marks the chosen account's kind.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useDetailedAccountsSelect = () => ({
  mixedAccount: useSelector(selectors.getMixedAccount),
  changeAccount: useSelector(selectors.getChangeAccount),
});
