import { createSelectorCreator, lruMemoize } from "reselect";
import type { State } from "#app/store/index.ts";

const isSameList = (before: unknown, after: unknown): boolean =>
  Array.isArray(before) &&
  Array.isArray(after) &&
  before.length === after.length &&
  before.every((element, at) => Object.is(element, after[at]));

/**
 * For results that are lists, records or functions: the result stays the same object until an input changes, and a list
 * also as long as its elements are the same objects. Callers must not modify it.
 */
export const createSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { resultEqualityCheck: isSameList },
  argsMemoize: lruMemoize,
}).withTypes<State>();
