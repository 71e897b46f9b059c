/*
 * Counts down the time of the oldest notice and dismisses it at the end. While there are messages,
 * an interval raises `progress`; when that is full, an effect calls the same `onDismissMessage`
 * that a component can call by hand. It resets the count and passes the store's current list
 * without its first entry to `dismissAllMessages`.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { dismissAllMessages } from "#app/actions/SnackbarActions.ts";
import { useTheming } from "#app/hooks/index.ts";
import { snackbarMessages } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

const TICK_MS = 500;
const FULL = 100;
const STEP = 10;

/** The pending notices, and the remaining time of the oldest. */
export const useSnackbar = () => {
  const dispatch = useDispatch();
  const messages = useSelector(snackbarMessages);
  const [progress, setProgress] = useState(0);
  const timer = useRef<ReturnType<typeof setInterval>>(undefined);

  const clearHideTimer = useCallback(() => clearInterval(timer.current), []);
  // Clears the old interval first, because a second call would otherwise leave one running that
  // nothing could stop.
  const enableHideTimer = useCallback(() => {
    clearInterval(timer.current);
    // Ten steps of 10 reach 100 after about 5 seconds. Stopping the interval keeps the progress,
    // so a restart continues from there.
    timer.current = setInterval(() => setProgress((reached) => reached + STEP), TICK_MS);
  }, []);
  const onDismissMessage = useCallback(() => {
    setProgress(0);
    // keeps notices that arrived meanwhile
    dispatch((_, getState) => dispatch(dismissAllMessages(snackbarMessages(getState()).slice(1))));
  }, [dispatch]);

  useEffect(() => {
    if (messages.length > 0) enableHideTimer();
    return clearHideTimer;
  }, [messages, enableHideTimer, clearHideTimer]);

  useEffect(() => {
    if (progress >= FULL) onDismissMessage();
  }, [progress, onDismissMessage]);

  return { ...useTheming(), messages, progress, clearHideTimer, enableHideTimer, onDismissMessage };
};
