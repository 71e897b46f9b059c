import type { State } from "#app/store/index.ts";

/** Reads one field of a slice. */
export const field =
  <Slice extends keyof State, Name extends keyof State[Slice]>(slice: Slice, name: Name) =>
  (state: State): State[Slice][Name] =>
    state[slice][name];

/** Whether that field is set. */
export const flag =
  <Slice extends keyof State, Name extends keyof State[Slice]>(slice: Slice, name: Name) =>
  (state: State): boolean =>
    Boolean(state[slice][name]);
