import type { ChangeEvent, ComponentProps, KeyboardEvent, ReactNode } from "react";
import { classNames, TextInput as KitTextInput } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Input.module.css";

type Passed = "id" | "placeholder" | "type" | "disabled" | "readOnly" | "autoFocus" | "maxLength";
type Watched = "onFocus" | "onBlur" | "onKeyDown";

export type InputChange = ChangeEvent<HTMLInputElement>;

export type InputProps = Pick<ComponentProps<"input">, Passed | Watched> & {
  label?: ReactNode;
  value?: string | number | null;
  onChange?: (event: InputChange) => void;
  /** The enter key was pressed. */
  onKeyDownSubmit?: (event: KeyboardEvent<HTMLInputElement>) => void;
  /** Until it is set, nothing is said of what is wrong. */
  showErrors?: boolean;
  /** An empty field is an error. */
  required?: boolean;
  requiredMessage?: ReactNode;
  /** What the field holds is an error. */
  invalid?: boolean;
  invalidMessage?: ReactNode;
  showSuccess?: boolean;
  successMessage?: ReactNode;
  hideIcons?: boolean;
  /** A short text at the field's end. */
  unit?: ReactNode;
  hidden?: boolean;
  ariaLabelledBy?: string;
  className?: string;
  inputClassNames?: string;
  unitAreaClassName?: string;
  newBiggerFontStyle?: boolean;
  /** Stands in the field, after the unit: buttons. */
  children?: ReactNode;
};

type Checked = "value" | "required" | "requiredMessage" | "invalid" | "invalidMessage";

const errorOf = ({ value, required, requiredMessage, invalid, invalidMessage }: Pick<InputProps, Checked>) => {
  if (value && invalid) return invalidMessage || <T id="input.invalidInput" m="This field is wrong" />;
  if (!value && required) return requiredMessage || <T id="input.requiredInput" m="This field is required" />;
};

/** The field under all others. Its caller keeps the text. */
export const Input = ({
  value,
  onKeyDownSubmit,
  onKeyDown,
  showErrors,
  required,
  requiredMessage,
  invalid,
  invalidMessage,
  showSuccess,
  successMessage,
  unit,
  hidden,
  ariaLabelledBy,
  className,
  inputClassNames,
  unitAreaClassName,
  newBiggerFontStyle,
  children,
  ...props
}: InputProps) => {
  if (hidden) return null;
  return (
    <KitTextInput
      {...props}
      value={value ?? ""}
      error={showErrors && errorOf({ value, required, requiredMessage, invalid, invalidMessage })}
      success={showSuccess && successMessage}
      aria-labelledby={ariaLabelledBy}
      aria-required={required || undefined}
      wrapperClassNames={classNames(styles.wrapper, className)}
      labelClassNames={styles.label}
      inputClassNames={classNames(inputClassNames, newBiggerFontStyle ? styles.newBiggerFontStyleInput : styles.input)}
      messageClassNames={newBiggerFontStyle ? undefined : styles.message}
      onKeyDown={(event) => {
        // while an input method composes a word, enter only ends that word
        if (event.key === "Enter" && !event.nativeEvent.isComposing) onKeyDownSubmit?.(event);
        if (!event.defaultPrevented) onKeyDown?.(event);
      }}
    >
      {unit && <span className={classNames(styles.unitArea, unitAreaClassName)}>{unit}</span>}
      {children}
    </KitTextInput>
  );
};

/** The field for free text. */
export const TextInput = Input;
