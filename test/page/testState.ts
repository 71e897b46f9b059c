/*
 * Builds a complete state by asking each slice's reducer for its initial value and laying the
 * given changes over it.
 */
import { slices } from "#app/reducers/index.ts";
import type { State } from "#app/store/index.ts";

/** Test helper: the page's initial state with some fields replaced. */
export const testState = (changes: { [Slice in keyof State]?: Partial<State[Slice]> } = {}): State =>
  Object.fromEntries(
    Object.entries(slices).map(([name, reduce]) => {
      const initial = reduce(undefined, { type: "" });
      const changed = changes[name as keyof State];
      // Objects are merged one level deep; an array is replaced whole, since spreading it would
      // yield a plain object.
      return [name, changed && !Array.isArray(initial) ? { ...initial, ...changed } : (changed ?? initial)];
    }),
  ) as State;
