import { type RefObject, useEffect } from "react";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** Shows each step from its beginning, however far one had scrolled in the one before. Gives the way there. */
export const useTopOfPage = (step: unknown): (() => void) => {
  const top = useSelector(selectors.pageBodyTopRef) as RefObject<HTMLElement | null> | undefined;
  const showTop = () => {
    // newer browsers answer with a promise, which an effect must not hand on
    top?.current?.scrollIntoView();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: another step is what counts
  useEffect(showTop, [step]);
  return showTop;
};
