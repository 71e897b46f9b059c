/*
 * Joins the fatal error page to the store. Errors pass through errorText because the store may
 * hold an Error object as well as a string, while the page needs text to show and match.
 */
import { backToCredentials, deleteDaemonData, shutdownApp } from "#app/actions/DaemonActions.ts";
import { errorText } from "#app/helpers/errors.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useFatalErrorPage = () => {
  const dispatch = useDispatch();
  return {
    daemonError: errorText(useSelector(selectors.daemonError)),
    walletError: errorText(useSelector(selectors.walletError)),
    isAdvancedDaemon: useSelector(selectors.isAdvancedDaemon),
    shutdownApp: () => dispatch(shutdownApp()),
    backToCredentials: () => dispatch(backToCredentials()),
    deleteDaemonData: () => dispatch(deleteDaemonData()),
  };
};
