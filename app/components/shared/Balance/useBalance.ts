import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The unit in which amounts are shown, and how many atoms make one of it. */
export const useBalance = () => ({
  currencyDisplay: useSelector(selectors.currencyDisplay),
  unitDivisor: useSelector(selectors.unitDivisor),
});
