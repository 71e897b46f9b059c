/*
 * Reads the two settings the charts share from the store, so that a chart renders again when
 * either changes.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useChart = () => ({
  sidebarOnBottom: useSelector(selectors.sidebarOnBottom),
  unitDivisor: useSelector(selectors.unitDivisor),
});
