import { ASC } from "#app/constants/quelmont.ts";
import type { LnListFilter } from "#app/reducers/ln.ts";

/** The filter for all types. */
export const ALL = "all";

type Listed = { creationDate: number };

const isNewestFirst = (items: readonly Listed[]) =>
  items.every(({ creationDate }, index) => creationDate <= (items[index - 1]?.creationDate ?? Infinity));

/** Filters and sorts a list; entries with the same time keep their order. */
export const filteredList = <Item extends Listed>(
  items: readonly Item[],
  { search, type, listDirection }: LnListFilter,
  { hashOf, statusOf }: { hashOf: (item: Item) => string; statusOf: (item: Item) => string },
): readonly Item[] => {
  const text = search?.toLowerCase();
  const isOfType = type && type !== ALL ? (item: Item) => statusOf(item) === type : undefined;
  const isFound = text ? (item: Item) => hashOf(item).toLowerCase().includes(text) : undefined;
  const found =
    isOfType || isFound ? items.filter((item) => (isOfType?.(item) ?? true) && (isFound?.(item) ?? true)) : items;
  if (listDirection === ASC) return found.toSorted((a, b) => a.creationDate - b.creationDate);
  // the daemon's lists are already sorted, and may be long
  return isNewestFirst(found) ? found : found.toSorted((a, b) => b.creationDate - a.creationDate);
};
