import { type ReactNode, useId } from "react";
import { classNames, Spinner, Toggle, Tooltip } from "#app/du-do/index.ts";
import styles from "./ToggleSwitch.module.css";

export type ToggleSwitchProps = {
  enabled?: unknown;
  onClick?: () => void;
  disabled?: unknown;
  loading?: boolean;
  enabledText?: ReactNode;
  notEnabledText?: ReactNode;
  disabledText?: ReactNode;
  className?: string;
  tooltipClassName?: string;
};

/** A switch whose tooltip says what a click does, or why there is none. */
export const ToggleSwitch = ({
  enabled,
  onClick,
  disabled,
  loading,
  enabledText,
  notEnabledText,
  disabledText,
  className,
  tooltipClassName,
}: ToggleSwitchProps) => {
  const id = useId();
  if (loading) {
    return (
      <div className={styles.spinner}>
        <Spinner invert />
      </div>
    );
  }
  const text = disabled ? disabledText : enabled ? enabledText : notEnabledText;
  return (
    <Tooltip content={text} contentClassName={classNames(styles.tooltip, tooltipClassName)}>
      <Toggle
        toggled={Boolean(enabled)}
        disabled={Boolean(disabled)}
        onToggle={onClick}
        className={className}
        aria-labelledby={id}
      />
      <span id={id} hidden>
        {text}
      </span>
    </Tooltip>
  );
};
