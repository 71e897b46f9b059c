/*
 * Renders a list of options as native radio buttons in one labelled group. The group holds no
 * choice of its own: the caller passes the current value, and a click hands back the whole option
 * for the caller to store.
 */
import { type ReactNode, useId } from "react";
import styles from "./Choice.module.css";
import { classNames } from "./classNames.ts";

/**
 * Values must differ as strings too, since String(value) is the React key: 1 and "1" would
 * collide.
 */
export type RadioOption = { value: string | number | boolean; label: ReactNode; description?: ReactNode };

export type RadioButtonGroupProps<Option extends RadioOption> = {
  options: readonly Option[];
  /**
   * Compared strictly with the options' values, so "1" does not select 1; null or undefined
   * selects none.
   */
  value?: Option["value"] | null;
  /** Called with the chosen option's own record. */
  onChange: (option: Option) => void;
  disabled?: boolean;
  vertical?: boolean;
  name?: string;
  className?: string;
  /** One class per option, in the order of the options. */
  optionsClassName?: readonly (string | undefined)[];
  "aria-label"?: string;
  "aria-labelledby"?: string;
};

export const RadioButtonGroup = <Option extends RadioOption>({
  options,
  value,
  onChange,
  disabled,
  vertical,
  name,
  className,
  optionsClassName = [],
  ...labels
}: RadioButtonGroupProps<Option>) => {
  // The browser lets one radio per name be chosen, so groups without a name need distinct ones.
  const id = useId();
  return (
    <div role="radiogroup" className={classNames(styles.group, vertical && styles.vertical, className)} {...labels}>
      {options.map((option, index) => (
        <label key={String(option.value)} className={classNames(styles.choice, optionsClassName[index])}>
          <input
            type="radio"
            className={styles.dot}
            name={name ?? id}
            value={String(option.value)}
            checked={option.value === value}
            onChange={() => onChange(option)}
            disabled={disabled}
          />
          <span className={styles.label}>{option.label}</span>
          {option.description && <span className={styles.description}>{option.description}</span>}
        </label>
      ))}
    </div>
  );
};
