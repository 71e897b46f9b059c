import type { MouseEventHandler, ReactNode } from "react";
import { classNames, Spinner } from "#app/du-do/index.ts";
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
