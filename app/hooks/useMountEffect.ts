import { type EffectCallback, useEffect } from "react";

/** Runs the effect once when the component is mounted, and its clean-up when it is unmounted. */
export const useMountEffect = (effect: EffectCallback): void => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first render's effect must run
  useEffect(effect, []);
};
