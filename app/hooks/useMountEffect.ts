import { type EffectCallback, useEffect } from "react";

/** Runs the effect once, when the component is first shown, and its clean-up when the component goes. */
export const useMountEffect = (effect: EffectCallback): void => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: later effects are not to run
  useEffect(effect, []);
};
