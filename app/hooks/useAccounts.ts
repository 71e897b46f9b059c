import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useAccounts = () => ({
  /** by name; null while no mixed account is configured */
  mixedAccount: useSelector(selectors.getMixedAccountName) ?? null,
});
