import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The display unit, and its number of atoms. */
export const useBalance = () => ({
  currencyDisplay: useSelector(selectors.currencyDisplay),
  unitDivisor: useSelector(selectors.unitDivisor),
});
