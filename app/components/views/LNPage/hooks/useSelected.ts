import { useState } from "react";

/** The item in the open dialog, always taken from the current list, because it may change meanwhile. */
export const useSelected = <Item>(items: readonly Item[], keyOf: (item: Item) => unknown) => {
  const [chosen, select] = useState<Item>();
  const selected = chosen && (items.find((item) => keyOf(item) === keyOf(chosen)) ?? chosen);
  return [selected, select] as const;
};
