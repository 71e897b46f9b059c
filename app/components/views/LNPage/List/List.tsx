import type { ReactNode } from "react";
import { NothingFound } from "#app/components/indicators/index.ts";
import { VisibleRows } from "#app/components/shared/index.ts";
import { required } from "#app/helpers/required.ts";

type Props<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  /** In pixels; the same for all rows. */
  rowHeight: number;
  row: (item: Item) => ReactNode;
  /** Shown when there are no items. */
  emptyText: ReactNode;
};

/** The channels, invoices or payments that match the filter. */
export const List = <Item,>({ items, keyOf, rowHeight, row, emptyText }: Props<Item>) => {
  const itemAt = (index: number) => required(items[index], "item in this row");
  return (
    <div>
      <VisibleRows
        count={items.length}
        keyOf={(index) => keyOf(itemAt(index))}
        rowHeight={rowHeight}
        row={(index) => row(itemAt(index))}
      />
      {items.length === 0 && <NothingFound>{emptyText}</NothingFound>}
    </div>
  );
};
