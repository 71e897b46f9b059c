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

/** A switch with a tooltip that describes the effect of a click, or the reason why it is disabled. */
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
  const text = disabled ? disabledText : enabled ? enabledText : notEnabledText;
  return (
    <Tooltip
      content={text}
      className={loading ? styles.loading : undefined}
      contentClassName={classNames(styles.tooltip, tooltipClassName)}
    >
      {loading && <Spinner invert className={styles.spinner} />}
      {/* hidden by the spinner but not removed, so that it keeps the focus */}
      <Toggle
        toggled={Boolean(enabled)}
        disabled={Boolean(disabled)}
        onToggle={loading ? undefined : onClick}
        className={className}
        aria-labelledby={id}
        aria-busy={loading || undefined}
      />
      <span id={id} hidden>
        {text}
      </span>
    </Tooltip>
  );
};
