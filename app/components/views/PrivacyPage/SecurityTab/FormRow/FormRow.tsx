import { type ReactNode, useState } from "react";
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

/** Chromium lays a field out in one line, which keeps the page busy for seconds when the text is longer. */
const MAX_LENGTH = 100_000;

/** A required field beside its label. */
export const FormRow = ({
  id,
  label,
  value,
  onChange,
  isTrimmed,
  className,
  invalid,
  invalidMessage,
  ...props
}: Props) => {
  const [isTooLong, setTooLong] = useState(false);
  const Field = isTrimmed ? AddressInput : TextInput;
  const tooLong = isTooLong && "This text is too long";
  return (
    <div
      className={styles.formRow}
      onPaste={(event) => {
        const isRefused = event.clipboardData.getData("text").length > MAX_LENGTH;
        // cutting it would have the user sign another text
        if (isRefused) event.preventDefault();
        setTooLong(isRefused);
      }}
    >
      <label htmlFor={id} className={styles.formRowLabel}>
        {label}
      </label>
      <Field
        id={id}
        required
        value={value}
        showErrors={isTooLong || value !== undefined}
        invalid={isTooLong || invalid}
        invalidMessage={tooLong || invalidMessage}
        requiredMessage={tooLong || undefined}
        className={classNames(styles.formRowField, className)}
        onChange={({ target }) => {
          setTooLong(false);
          onChange(target.value);
        }}
        {...props}
      />
    </div>
  );
};
