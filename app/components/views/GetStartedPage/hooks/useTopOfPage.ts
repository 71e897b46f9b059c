import { type RefObject, useEffect } from "react";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** Scrolls to the top at each step. Returns the scroll function. */
export const useTopOfPage = (step: unknown): (() => void) => {
  const top = useSelector(selectors.pageBodyTopRef) as RefObject<HTMLElement | null> | undefined;
  const showTop = () => {
    // newer browsers return a promise, which an effect must not return
    top?.current?.scrollIntoView();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the step changes
  useEffect(showTop, [step]);
  return showTop;
};
