import { TAV } from "#app/constants/quelmont.ts";
import { classNames } from "#app/du-do/index.ts";
import { FloatInput } from "../FloatInput/FloatInput.tsx";
import type { InputProps } from "../Input/Input.tsx";
import { IntegerInput } from "../IntegerInput/IntegerInput.tsx";
import styles from "./TavInput.module.css";
import { type AmountReport, type TypedAmount, useTavInput } from "./useTavInput.ts";

export type TavInputProps = Omit<InputProps, "value" | "onChange" | "unit" | "unitAreaClassName"> & {
  /** In atoms, whatever the unit in which it is typed. The field shows what is typed and follows only its clearing. */
  amount?: TypedAmount;
  onChangeAmount?: (report: AmountReport) => void;
};

/** As many as there are in an atom. */
const FRACTION_DIGITS = 8;

/** An amount, typed in the unit that the settings choose and reported in atoms. */
export const TavInput = ({ amount, onChangeAmount, showErrors, invalid, ...props }: TavInputProps) => {
  const { unit, text, isTooLarge, onChange } = useTavInput(amount, onChangeAmount);
  const field = {
    ...props,
    value: text,
    unit,
    onChange,
    // more than there can ever be is wrong, whatever the caller makes of it
    invalid: invalid || isTooLarge,
    showErrors: showErrors || isTooLarge,
  };
  return unit === TAV ? (
    <FloatInput {...field} maxFracDigits={FRACTION_DIGITS} unitAreaClassName={styles.unit} />
  ) : (
    <IntegerInput {...field} unitAreaClassName={classNames(styles.unit, styles.atoms)} />
  );
};
