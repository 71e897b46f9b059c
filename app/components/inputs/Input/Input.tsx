import type { ChangeEvent, ComponentProps, KeyboardEvent, ReactNode } from "react";
import { classNames, TextInput as KitTextInput } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Input.module.css";

type Passed = "id" | "name" | "placeholder" | "type" | "disabled" | "readOnly" | "autoFocus" | "maxLength";
type Watched = "onFocus" | "onBlur" | "onKeyDown";

export type InputChange = ChangeEvent<HTMLInputElement>;

export type InputProps = Pick<ComponentProps<"input">, Passed | Watched> & {
  label?: ReactNode;
  value?: string | number | null;
  onChange?: (event: InputChange) => void;
  /** Called when the enter key is pressed. */
  onKeyDownSubmit?: (event: KeyboardEvent<HTMLInputElement>) => void;
  /** Errors are hidden until this is set. */
  showErrors?: boolean;
  /** Whether an empty field is an error. */
  required?: boolean;
  requiredMessage?: ReactNode;
  /** Whether the field's content is an error. */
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
  /** Rendered inside the field, after the unit, for example buttons. */
  children?: ReactNode;
};

type Checked = "value" | "required" | "requiredMessage" | "invalid" | "invalidMessage";

const errorOf = ({ value, required, requiredMessage, invalid, invalidMessage }: Pick<InputProps, Checked>) => {
  if (value && invalid) return invalidMessage || <T id="input.invalidInput" m="This field is wrong" />;
  if (!value && required) return requiredMessage || <T id="input.requiredInput" m="This field is required" />;
};

/** The base of all text fields. A controlled component. */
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
        // while an input method composes a word, enter only completes that word
        if (event.key === "Enter" && !event.nativeEvent.isComposing) onKeyDownSubmit?.(event);
        if (!event.defaultPrevented) onKeyDown?.(event);
      }}
    >
      {unit && <span className={classNames(styles.unitArea, unitAreaClassName)}>{unit}</span>}
      {children}
    </KitTextInput>
  );
};

/** A field for any text. */
export const TextInput = Input;
