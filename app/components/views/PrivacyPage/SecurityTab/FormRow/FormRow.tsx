import type { ReactNode } from "react";
import { AddressInput, type InputProps, TextInput } from "#app/components/inputs/index.ts";
import { classNames } from "#app/du-do/index.ts";
import styles from "./FormRow.module.css";

type Props = Omit<InputProps, "value" | "onChange" | "showErrors"> & {
  id: string;
  label: ReactNode;
  /** Absent until something was typed: nobody is told that an untouched field is required. */
  value?: string;
  onChange: (text: string) => void;
  /** White space around it doesn't count, as in an address. */
  isTrimmed?: boolean;
};

/** A required field beside its label. */
export const FormRow = ({ id, label, value, onChange, isTrimmed, className, ...props }: Props) => {
  const Field = isTrimmed ? AddressInput : TextInput;
  return (
    <div className={styles.formRow}>
      <label htmlFor={id} className={styles.formRowLabel}>
        {label}
      </label>
      <Field
        id={id}
        required
        value={value}
        showErrors={value !== undefined}
        className={classNames(styles.formRowField, className)}
        onChange={({ target }) => onChange(target.value)}
        {...props}
      />
    </div>
  );
};
