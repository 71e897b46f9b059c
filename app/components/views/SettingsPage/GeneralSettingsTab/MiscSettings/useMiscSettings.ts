/*
 * Joins the state of the gap limit modal to the discovery action and tells whether the wallet is
 * busy with one.
 */
import { discoverUsageAttempt } from "#app/actions/wallet/rescan.ts";
import { useSettings } from "#app/hooks/index.ts";
import { useGapLimit } from "#app/hooks/useGapLimit.ts";
import { useDispatch } from "#app/store/react.ts";

export const useMiscSettings = () => {
  const dispatch = useDispatch();
  // Renamed because the imported action has the same name.
  const { discoverUsageAttempt: isLooking, rescanRunning } = useSettings();
  return {
    ...useGapLimit((gapLimit) => dispatch(discoverUsageAttempt(gapLimit))),
    isDiscovering: Boolean(isLooking || rescanRunning),
  };
};
