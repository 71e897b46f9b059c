import { backToCredentials, deleteDaemonData, shutdownApp } from "#app/actions/DaemonActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** Nothing stays nothing: an error may come as any value. */
const asText = (error: unknown) => (error ? String(error) : "");

export const useFatalErrorPage = () => {
  const dispatch = useDispatch();
  return {
    daemonError: asText(useSelector(selectors.daemonError)),
    walletError: asText(useSelector(selectors.walletError)),
    trezorUdevError: useSelector(selectors.trezorUdevError),
    isAdvancedDaemon: useSelector(selectors.isAdvancedDaemon),
    shutdownApp: () => dispatch(shutdownApp()),
    backToCredentials: () => dispatch(backToCredentials()),
    deleteDaemonData: () => dispatch(deleteDaemonData()),
  };
};
