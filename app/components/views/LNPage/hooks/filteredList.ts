import { ASC } from "#app/constants/quelmont.ts";
import type { LnListFilter } from "#app/reducers/ln.ts";

/** Every kind. */
export const ALL = "all";

type Listed = { status: string; creationDate: number };

/** What a filter lets through, in its order; entries of the same second keep theirs. */
export const filteredList = <Item extends Listed>(
  items: readonly Item[],
  { search, type, listDirection }: LnListFilter,
  hashOf: (item: Item) => string,
): Item[] => {
  const text = search?.toLowerCase();
  const found = items.filter(
    (item) => (!type || type === ALL || item.status === type) && (!text || hashOf(item).toLowerCase().includes(text)),
  );
  const sign = listDirection === ASC ? 1 : -1;
  return found.sort((a, b) => sign * (a.creationDate - b.creationDate));
};
