/*
 * Draws the history's search box, its sort menu with a slider for amounts, and its menu of
 * transaction types. It holds no state: the limits of the slider come from the filter, and the
 * search text, the selected keys and the handlers come from the hook's result, which the parent
 * passes on as props.
 */
import { useIntl } from "react-intl";
import { EyeFilterMenu, EyeFilterMenuWithSlider } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";
import { getSortTypes, getTxTypes } from "./filterOptions.tsx";
import styles from "./HistoryPage.module.css";
import type { useHistoryFilter } from "./useHistoryFilter.ts";

/**
 * Derived from the hook's result, so a control that is added or renamed there changes these props
 * too.
 */
type Props = ReturnType<typeof useHistoryFilter> & { filter: TransactionsFilter };

/** The history's filters and sort order. */
export const FilterBar = ({ filter, ...controls }: Props) => {
  const { formatMessage } = useIntl();
  // A string and not a T element, because its length also sets the width of the box. The English
  // text has 25 characters and gives 25ch; a longer translation widens the box.
  const placeholder = formatMessage({
    id: "txhistory.filterByAddrOrHashPlaceholder",
    defaultMessage: "Filter by Address or Hash",
  });
  return (
    <div className={styles.historyContainer}>
      <div className={styles.historySearchTx} style={{ width: `${placeholder.length}ch` }}>
        <TextInput
          id="filterByAddrOrHashInput"
          type="search"
          placeholder={placeholder}
          value={controls.searchText}
          onChange={({ target }) => controls.onChangeSearchText(target.value)}
        />
      </div>
      <Tooltip content={<T id="transactions.sortby.tooltip" m="Sort By" />} contentClassName={styles.sortByTooltip}>
        <EyeFilterMenuWithSlider
          type="sortBy"
          options={getSortTypes()}
          selected={controls.selectedSortOrderKey}
          onChange={controls.onChangeSortType}
          minFilterValue={filter.minAmount}
          maxFilterValue={filter.maxAmount}
          unitDivisor={controls.unitDivisor}
          currencyDisplay={controls.currencyDisplay}
          onChangeSlider={controls.onChangeSliderValue}
        />
      </Tooltip>
      <Tooltip
        content={<T id="transactions.txtypes.tooltip" m="Transaction Type" />}
        contentClassName={styles.typeTooltip}
      >
        <EyeFilterMenu
          options={getTxTypes()}
          selected={controls.selectedTxTypeKeys}
          onChange={controls.onChangeSelectedType}
        />
      </Tooltip>
    </div>
  );
};
