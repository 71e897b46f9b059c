/*
 * Renders a text field with an optional label and one message below it. The message also decides
 * the field's colour, icon and accessibility attributes, so these agree with each other. The value
 * is held by the caller, and most input props pass through after the defaults, which they can
 * override.
 */
import { type ComponentProps, type ReactNode, useId } from "react";
import { classNames } from "./classNames.ts";
import { Icon } from "./Icon.tsx";
import styles from "./TextInput.module.css";

export type TextInputProps = Omit<ComponentProps<"input">, "className"> & {
  label?: ReactNode;
  /** The error text below the box. */
  error?: ReactNode;
  /** The success text below the box. */
  success?: ReactNode;
  /**
   * Hides the mark of an error or success; the colour and the message stay.
   */
  hideIcons?: boolean;
  /** Of the whole field; `wrapperClassNames` is the same. */
  className?: string;
  /**
   * Both classes are applied if both are given.
   */
  wrapperClassNames?: string;
  inputClassNames?: string;
  labelClassNames?: string;
  messageClassNames?: string;
};

/** One line of text with its label and messages. Children are placed inside the box, after the text. */
export const TextInput = ({
  label,
  error,
  success,
  hideIcons,
  className,
  wrapperClassNames,
  inputClassNames,
  labelClassNames,
  messageClassNames,
  id,
  value,
  children,
  ...props
}: TextInputProps) => {
  const ownId = useId();
  // The label and the message refer to the input by this id, so one is generated if the caller
  // gives none.
  const inputId = id ?? ownId;
  // An error takes precedence: with both given, the success text is not shown.
  const message = error || success;
  const messageId = `${inputId}-message`;
  // Undefined without a message, which also leaves out the icon.
  const state = error ? styles.wrong : success ? styles.right : undefined;
  return (
    <div className={classNames(styles.field, state, wrapperClassNames, className)}>
      {label && (
        <label htmlFor={inputId} className={classNames(styles.label, labelClassNames)}>
          {label}
        </label>
      )}
      <div className={styles.box}>
        <input
          type="text"
          id={inputId}
          className={classNames(styles.input, inputClassNames)}
          value={value ?? ""}
          aria-invalid={error ? true : undefined}
          aria-describedby={message ? messageId : undefined}
          spellCheck={false}
          autoComplete="off"
          {...props}
        />
        {state && !hideIcons && (
          <Icon type={error ? "alert" : "check"} width={16} strokeWidth={2} className={styles.mark} />
        )}
        {children}
      </div>
      {message && (
        <div id={messageId} className={classNames(styles.message, messageClassNames)} role={error ? "alert" : "status"}>
          {message}
        </div>
      )}
    </div>
  );
};
