/*
 * Lays out a search field, an optional sort menu and a type filter in the heading of a list. It
 * filters nothing itself: the selections and the text come from the parent, which gets each change
 * through a callback.
 */
import type { ReactNode } from "react";
import { EyeFilterMenu, type FilterOption } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import type { ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import styles from "./FilterBar.module.css";

type Menu<Value> = {
  options: readonly FilterOption<Value>[];
  selected: string | null;
  tooltip: ReactNode;
  onChange: (value: Value) => void;
};

/**
 * `Type` is inferred from `types`, so the options and the handler of the filter have to agree on
 * their values.
 */
type Props<Type> = {
  title: ReactNode;
  id: string;
  placeholder: string;
  searchText: string;
  onChangeSearchText: (text: string) => void;
  sort?: Menu<ListDirection>;
  types: Menu<Type>;
};

/**
 * Unwraps the chosen option, so that callers get its bare value. `type` is left undefined for the
 * filter and is set only for the sort menu.
 */
const FilterMenu = <Value,>({ tooltip, onChange, type, ...menu }: Menu<Value> & { type?: "sortBy" }) => (
  <Tooltip content={tooltip} contentClassName={styles.tooltip}>
    <EyeFilterMenu {...menu} type={type} onChange={({ value }) => onChange(value)} />
  </Tooltip>
);

/** The heading of a list, with its filters and sort order. */
export const FilterBar = <Type,>(props: Props<Type>) => {
  const { title, id, placeholder, searchText, onChangeSearchText, sort, types } = props;
  return (
    <Subtitle title={title} className={styles.subtitle}>
      <div className={styles.filterContainer}>
        <TextInput
          id={id}
          type="search"
          className={styles.searchInput}
          placeholder={placeholder}
          value={searchText}
          onChange={({ target }) => onChangeSearchText(target.value)}
        />
        {sort && <FilterMenu {...sort} type="sortBy" />}
        <FilterMenu {...types} />
      </div>
    </Subtitle>
  );
};
