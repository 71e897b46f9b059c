import { useLayoutEffect, useRef } from "react";
import { isFocusLost } from "#app/helpers/dom.ts";

/** A rescan replaces or disables the buttons of its bar: who just used one goes on with what can be pressed there now. */
export const useRescanFocus = (isRunning: boolean) => {
  const ref = useRef<HTMLDivElement>(null);
  const hasFocus = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: its start and its end change the buttons
  useLayoutEffect(() => {
    const isLost = isFocusLost() || document.activeElement?.matches(":disabled");
    if (hasFocus.current && isLost) ref.current?.querySelector<HTMLElement>("button:not(:disabled)")?.focus();
  }, [isRunning]);
  return {
    ref,
    onFocus: () => {
      hasFocus.current = true;
    },
    onBlur: () => {
      hasFocus.current = false;
    },
  };
};
