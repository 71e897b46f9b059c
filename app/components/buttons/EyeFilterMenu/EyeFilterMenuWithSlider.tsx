/*
 * Splits its properties between the two parts: the amounts, their unit and their handler go to the
 * range, the rest to the menu. As a child of the menu, the range is mounted only while the menu is
 * open, and starts from the current filter values at each opening.
 */
import { AmountRange, type AmountRangeProps } from "./AmountRange.tsx";
import { EyeFilterMenu, type EyeFilterMenuProps } from "./EyeFilterMenu.tsx";

type Props<Value> = Omit<EyeFilterMenuProps<Value>, "children"> & AmountRangeProps;

/** A filter menu with a range of amounts below its choices. */
export const EyeFilterMenuWithSlider = <Value,>(props: Props<Value>) => {
  const { unitDivisor, currencyDisplay, minFilterValue, maxFilterValue, onChangeSlider, ...menu } = props;
  const range = { unitDivisor, currencyDisplay, minFilterValue, maxFilterValue, onChangeSlider };
  return (
    <EyeFilterMenu {...menu}>
      <AmountRange {...range} />
    </EyeFilterMenu>
  );
};
