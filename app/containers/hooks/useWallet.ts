import { useEffect } from "react";
import { useIntl } from "react-intl";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { refreshDays } from "#app/actions/statistics/dailyBalances.ts";
import { getPeerInfo } from "#app/actions/wallet/peers.ts";
import { useDispatch } from "#app/store/react.ts";

const PEERS_PAUSE_MS = 10_000;
const DAYS_PAUSE_MS = 60_000;

/** Keeps the number of peers and the days of the charts up to date while a wallet is open. */
export const useWallet = (): void => {
  const dispatch = useDispatch();
  const { timeZone } = useIntl();

  useEffect(() => {
    const timer = setInterval(() => dispatch(getPeerInfo()), PEERS_PAUSE_MS);
    return () => clearInterval(timer);
  }, [dispatch]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: in another time zone, the days begin at another time
  useEffect(() => {
    const refresh = () => runInBackground(dispatch(refreshDays()));
    refresh();
    const timer = setInterval(refresh, DAYS_PAUSE_MS);
    return () => clearInterval(timer);
  }, [dispatch, timeZone]);
};
