import { type ReactNode, useState } from "react";
import { AddressInput, type InputProps, TextInput } from "#app/components/inputs/index.ts";
import { classNames } from "#app/du-do/index.ts";
import styles from "./FormRow.module.css";

type Props = Omit<InputProps, "value" | "onChange" | "showErrors"> & {
  id: string;
  label: ReactNode;
  /** Undefined until something was typed, so that an untouched field shows no error. */
  value?: string;
  onChange: (text: string) => void;
  /** Removes surrounding white space, as for an address. */
  isTrimmed?: boolean;
};

/**
 * The maximum length: Chromium renders a field in a single line, which blocks the page for seconds if the text is
 * longer.
 */
const MAX_LENGTH = 100_000;

/** A required field with its label. */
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
        // rejected instead of truncated, because the user would otherwise sign another text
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
