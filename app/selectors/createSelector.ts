import { createSelectorCreator, lruMemoize } from "reselect";
import type { State } from "#app/store/index.ts";

const isSameList = (before: unknown, after: unknown): boolean =>
  Array.isArray(before) &&
  Array.isArray(after) &&
  before.length === after.length &&
  before.every((element, at) => Object.is(element, after[at]));

/**
 * For results that are lists, records or functions: they stay the same until an input changes, and a list even then
 * while its elements are the same ones. Whoever reads one must not change it.
 */
export const createSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { resultEqualityCheck: isSameList },
  argsMemoize: lruMemoize,
}).withTypes<State>();
