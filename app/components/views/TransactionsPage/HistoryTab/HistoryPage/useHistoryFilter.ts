import { useRef, useState } from "react";
import { ATOMS } from "#app/constants/quelmont.ts";
import type { ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { selectedTxTypesFromFilter, type TxType, withTxType } from "./filterOptions.tsx";

/** Nobody waits for a search of each letter. */
const PAUSE_MS = 100;

/** The controls show a choice at once; the list follows a moment later, and only the last choice of that moment. */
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
    // not stopped with the tab: what was chosen last holds when one comes back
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
