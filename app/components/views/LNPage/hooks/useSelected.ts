import { useState } from "react";

/** The item of a list whose dialog is open, as the list has it now: what it shows may change meanwhile. */
export const useSelected = <Item>(items: readonly Item[], keyOf: (item: Item) => unknown) => {
  const [chosen, select] = useState<Item>();
  const selected = chosen && (items.find((item) => keyOf(item) === keyOf(chosen)) ?? chosen);
  return [selected, select] as const;
};
