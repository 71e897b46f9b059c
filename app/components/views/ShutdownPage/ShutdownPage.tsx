/*
 * Starts the shutdown by being mounted: the mount effect dispatches cleanShutdown while the
 * closing screen is drawn. Rendering this page anywhere therefore ends the session.
 */
import { cleanShutdown } from "#app/actions/DaemonActions.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { useDispatch } from "#app/store/react.ts";
import { ClosingScreen } from "../ClosingPage/ClosingScreen.tsx";

/** Stops all daemons, and is shown until the window closes. */
export const ShutdownPage = () => {
  const dispatch = useDispatch();
  // "void" discards the result of the dispatch, so the effect returns nothing that could be taken
  // for a cleanup function.
  useMountEffect(() => void dispatch(cleanShutdown()));
  return <ClosingScreen title={<T id="shutdown.header.title" m="Shutting down Quelmont" />} />;
};
