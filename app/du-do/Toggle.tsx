/*
 * Renders a switch whose state belongs to the caller: a click only reports. The remaining props
 * are spread last, so a passed `onClick` replaces the call to `onToggle`.
 */
import type { ComponentProps } from "react";
import { classNames } from "./classNames.ts";
import styles from "./Toggle.module.css";

type ToggleProps = Omit<ComponentProps<"button">, "onToggle"> & { toggled: boolean; onToggle?: () => void };

/** A switch. Give it a name with `aria-label` or `aria-labelledby`. */
export const Toggle = ({ toggled, onToggle, className, ...props }: ToggleProps) => (
  <button
    type="button"
    role="switch"
    aria-checked={toggled}
    className={classNames(styles.toggle, className)}
    onClick={() => onToggle?.()}
    {...props}
  />
);
