import type { ComponentProps } from "react";
import { classNames } from "./classNames.ts";
import styles from "./Text.module.css";

type TextProps = ComponentProps<"span"> & { size?: "small" | "normal" | "large" };

export const Text = ({ size = "normal", className, ...props }: TextProps) => (
  <span className={classNames(styles[size], className)} {...props} />
);

type TextHighlightedProps = ComponentProps<"span"> & { /** Cuts a text that finds no room. */ truncate?: boolean };

/** A text with a background: a key, a hash, an address. */
export const TextHighlighted = ({ truncate = true, className, ...props }: TextHighlightedProps) => (
  <span className={classNames(styles.highlighted, truncate && styles.truncated, className)} {...props} />
);
