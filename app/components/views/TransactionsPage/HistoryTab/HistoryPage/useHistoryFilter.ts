import { useRef, useState } from "react";
import { ATOMS } from "#app/constants/quelmont.ts";
import type { ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { selectedTxTypesFromFilter, type TxType, withTxType } from "./filterOptions.tsx";

/** A delay, so that the search does not run for each letter. */
const PAUSE_MS = 100;

/** The controls change at once; the list follows shortly afterwards, and only for the last of several quick changes. */
export const useHistoryFilter = (
  filter: TransactionsFilter,
  onChangeTransactionsFilter: (filter: TransactionsFilter) => unknown,
) => {
  const currencyDisplay = useSelector(selectors.currencyDisplay);
  const unitDivisor = useSelector(selectors.unitDivisor);
  const [searchText, setSearchText] = useState(filter.search ?? "");
  const [selectedSortOrderKey, setSelectedSortOrderKey] = useState(filter.listDirection);
  const [selectedTxTypeKeys, setSelectedTxTypeKeys] = useState(() => selectedTxTypesFromFilter(filter));
  const isChangingFilterTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const change = (changed: TransactionsFilter) => {
    clearTimeout(isChangingFilterTimer.current);
    // not cancelled when the tab is left, so that the last choice is still applied
    isChangingFilterTimer.current = setTimeout(() => {
      onChangeTransactionsFilter(changed);
      setSelectedTxTypeKeys(selectedTxTypesFromFilter(changed));
    }, PAUSE_MS);
  };

  return {
    searchText,
    selectedSortOrderKey,
    selectedTxTypeKeys,
    currencyDisplay,
    unitDivisor,
    onChangeSearchText: (search: string) => {
      setSearchText(search);
      change({ ...filter, search });
    },
    onChangeSortType: ({ value }: { value: ListDirection }) => {
      setSelectedSortOrderKey(value);
      change({ ...filter, listDirection: value });
    },
    onChangeSelectedType: ({ value }: { value: TxType }) => change(withTxType(filter, value)),
    onChangeSliderValue: (value: number, which: "min" | "max") => {
      const atoms = currencyDisplay === ATOMS ? value : Math.round(value * unitDivisor);
      change({ ...filter, [`${which}Amount`]: atoms });
    },
  };
};
