import { useEffect, useRef, useState } from "react";

/** A delay, so that the search does not run for each letter. */
const PAUSE_MS = 100;

/**
 * Changes a list's filter shortly after its controls, and only for the last of several quick changes. The controls
 * update at once.
 */
export const useListFilter = <Filter extends { search: string | null }>(
  filter: Filter,
  onChangeFilter: (filter: Filter) => void,
  { isLostOnLeaving = false } = {},
) => {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [typed, setTyped] = useState<string>();
  useEffect(
    () => () => {
      if (isLostOnLeaving) clearTimeout(timer.current);
    },
    [isLostOnLeaving],
  );

  const change = (changes: Partial<Filter>) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      onChangeFilter({ ...filter, ...changes });
      setTyped(undefined);
    }, PAUSE_MS);
  };
  return {
    searchText: typed ?? filter.search ?? "",
    change,
    onChangeSearchText: (search: string) => {
      setTyped(search);
      change({ search } as Partial<Filter>);
    },
  };
};
