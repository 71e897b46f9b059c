import { useLayoutEffect, useRef } from "react";
import { isFocusLost } from "#app/helpers/dom.ts";

/**
 * Starting or ending a rescan replaces or disables the buttons of its bar: this moves the focus to the button that can
 * be pressed next.
 */
export const useRescanFocus = (isRunning: boolean) => {
  const ref = useRef<HTMLDivElement>(null);
  const hasFocus = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the buttons change when a rescan starts or ends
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
