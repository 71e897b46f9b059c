import { TAV } from "#app/constants/quelmont.ts";
import { classNames } from "#app/du-do/index.ts";
import { FloatInput } from "../FloatInput/FloatInput.tsx";
import type { InputProps } from "../Input/Input.tsx";
import { IntegerInput } from "../IntegerInput/IntegerInput.tsx";
import styles from "./TavInput.module.css";
import { type AmountReport, type TypedAmount, useTavInput } from "./useTavInput.ts";

export type TavInputProps = Omit<InputProps, "value" | "onChange" | "unit" | "unitAreaClassName"> & {
  /** In atoms, whatever the display unit. The field keeps the typed text and only reacts when this is cleared. */
  amount?: TypedAmount;
  onChangeAmount?: (report: AmountReport) => void;
};

/** The number of decimals of an atom. */
const FRACTION_DIGITS = 8;

/** An amount field: the user types in the display unit, and the caller receives atoms. */
export const TavInput = ({ amount, onChangeAmount, showErrors, invalid, ...props }: TavInputProps) => {
  const { unit, text, isTooLarge, onChange } = useTavInput(amount, onChangeAmount);
  const field = {
    ...props,
    value: text,
    unit,
    onChange,
    // more than the maximum supply is always an error, whatever the caller says
    invalid: invalid || isTooLarge,
    showErrors: showErrors || isTooLarge,
  };
  return unit === TAV ? (
    <FloatInput {...field} maxFracDigits={FRACTION_DIGITS} unitAreaClassName={styles.unit} />
  ) : (
    <IntegerInput {...field} unitAreaClassName={classNames(styles.unit, styles.atoms)} />
  );
};
