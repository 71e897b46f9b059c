import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The running rescan in block heights. */
export const useRescan = () => ({
  rescanRequest: useSelector(selectors.rescanRequest),
  rescanStartBlock: useSelector(selectors.rescanStartBlock),
  rescanEndBlock: useSelector(selectors.rescanEndBlock),
  rescanCurrentBlock: useSelector(selectors.rescanCurrentBlock),
  rescanPercentFinished: useSelector(selectors.rescanPercentFinished),
});
