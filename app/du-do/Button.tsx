import type { ComponentProps } from "react";
import styles from "./Button.module.css";
import { classNames } from "./classNames.ts";
import { Spinner } from "./Spinner.tsx";

export type ButtonKind = "primary" | "secondary" | "disabled";

export type ButtonProps = ComponentProps<"button"> & {
  /** "disabled" ignores clicks, like the property `disabled`. */
  kind?: ButtonKind;
  size?: "sm" | "md";
  /** An action of this button is running: shows a spinner and ignores clicks. */
  loading?: boolean;
};

export const Button = ({
  kind = "primary",
  size = "md",
  loading,
  disabled,
  className,
  children,
  ...props
}: ButtonProps) => (
  <button
    type="button"
    className={classNames(styles.button, styles[kind], styles[size], loading && styles.loading, className)}
    disabled={disabled || loading || kind === "disabled"}
    aria-busy={loading || undefined}
    {...props}
  >
    {loading && <Spinner className={styles.spinner} invert />}
    <span className={styles.label}>{children}</span>
  </button>
);
