import { type MouseEventHandler, type ReactNode, useLayoutEffect, useRef } from "react";
import { classNames, Spinner } from "#app/du-do/index.ts";
import { isFocusLost } from "#app/helpers/dom.ts";
import styles from "./Button.module.css";

export type ButtonProps = {
  /** Missing for an icon button, whose image comes from its class. */
  children?: ReactNode;
  className?: string;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  disabled?: boolean;
  /** An action of this button is running. */
  loading?: boolean;
  type?: "button" | "submit";
  id?: string;
  ariaLabel?: string;
  ariaLabelledBy?: string;
};

/**
 * A disabled button loses the focus. If the button was disabled by its own click, it is focused again afterwards,
 * unless something else has the focus.
 */
const useKeptFocus = (disabled = false) => {
  const button = useRef<HTMLButtonElement>(null);
  const hadFocus = useRef(false);
  useLayoutEffect(() => {
    if (disabled) hadFocus.current = document.activeElement === button.current;
    else if (hadFocus.current && isFocusLost()) button.current?.focus();
  }, [disabled]);
  return button;
};

/** The base of all styled buttons. Passes on only known properties, because callers pass more. */
export const Button = ({
  children,
  className,
  onClick,
  disabled,
  loading,
  type = "button",
  id,
  ariaLabel,
  ariaLabelledBy,
}: ButtonProps) => (
  <button
    ref={useKeptFocus(disabled)}
    type={type}
    id={id}
    className={classNames(styles.button, className)}
    onClick={onClick}
    disabled={disabled}
    aria-busy={loading || undefined}
    aria-label={ariaLabel}
    aria-labelledby={ariaLabelledBy}
  >
    {loading && <Spinner className={styles.spinner} invert />}
    {children}
  </button>
);
