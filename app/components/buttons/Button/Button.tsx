import { type MouseEventHandler, type ReactNode, useLayoutEffect, useRef } from "react";
import { classNames, Spinner } from "#app/du-do/index.ts";
import { isFocusLost } from "#app/helpers/dom.ts";
import styles from "./Button.module.css";

export type ButtonProps = {
  /** Absent for a button that is an icon, drawn by its class. */
  children?: ReactNode;
  className?: string;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  disabled?: boolean;
  /** Something that this button started is running. */
  loading?: boolean;
  type?: "button" | "submit";
  id?: string;
  ariaLabel?: string;
  ariaLabelledBy?: string;
};

/** A disabled button can't have the focus. One that its own press disabled for a while takes it again, if it is free. */
const useKeptFocus = (disabled = false) => {
  const button = useRef<HTMLButtonElement>(null);
  const hadFocus = useRef(false);
  useLayoutEffect(() => {
    if (disabled) hadFocus.current = document.activeElement === button.current;
    else if (hadFocus.current && isFocusLost()) button.current?.focus();
  }, [disabled]);
  return button;
};

/** The button under all styled ones. It hands on only what it knows: callers pass whole sets of properties. */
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
