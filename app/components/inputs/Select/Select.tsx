/*
 * Adds a large font and a label reference to the kit's select, and passes everything else through.
 */
import { classNames, Select as KitSelect, type SelectProps as KitSelectProps } from "#app/du-do/index.ts";
import styles from "./Select.module.css";

export type SelectProps<Option> = KitSelectProps<Option> & {
  selectWithBigFont?: boolean;
  ariaLabelledBy?: string;
};

/** The select control for all screens. */
export const Select = <Option,>({ selectWithBigFont, ariaLabelledBy, className, ...props }: SelectProps<Option>) => {
  const font = selectWithBigFont && styles.bigFont;
  // The menu can be rendered in a portal outside the control, where the control's class has no
  // effect, so the portal gets the font class too.
  return (
    <KitSelect
      aria-labelledby={ariaLabelledBy}
      className={classNames(font, className)}
      classNames={{ menuPortal: () => classNames(font) }}
      {...props}
    />
  );
};
