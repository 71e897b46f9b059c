import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { rescanAttempt, rescanCancel } from "#app/actions/wallet/rescan.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The progress of a running rescan in block heights, and the commands that start and cancel one. */
export const useRescan = () => {
  const dispatch = useDispatch();
  return {
    rescanRequest: useSelector(selectors.rescanRequest),
    rescanStartBlock: useSelector(selectors.rescanStartBlock),
    rescanEndBlock: useSelector(selectors.rescanEndBlock),
    rescanCurrentBlock: useSelector(selectors.rescanCurrentBlock),
    rescanPercentFinished: useSelector(selectors.rescanPercentFinished),
    rescanAttempt: () => runInBackground(dispatch(rescanAttempt())),
    rescanCancel: () => dispatch(rescanCancel()),
  };
};
