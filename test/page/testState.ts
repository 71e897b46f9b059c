import { slices } from "#app/reducers/index.ts";
import type { State } from "#app/store/index.ts";

/** For tests: the page's first state with these fields in their places. */
export const testState = (changes: { [Slice in keyof State]?: Partial<State[Slice]> } = {}): State =>
  Object.fromEntries(
    Object.entries(slices).map(([name, reduce]) => {
      const initial = reduce(undefined, { type: "" });
      const changed = changes[name as keyof State];
      return [name, changed && !Array.isArray(initial) ? { ...initial, ...changed } : (changed ?? initial)];
    }),
  ) as State;
