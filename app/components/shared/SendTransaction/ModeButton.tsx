import type { ReactNode } from "react";
import { classNames, Icon, Tooltip } from "#app/du-do/index.ts";
import styles from "./ModeButton.module.css";

type ModeProps = {
  /** What a press does now. */
  title: string;
  tooltip: ReactNode;
  /** Its drawing while the mode is off comes from the theme. */
  className?: string;
  isOn?: boolean;
  disabled?: boolean;
  onClick?: () => void;
};

/** Turns a mode on and off. It stays one and the same button, so that the keyboard stays on it. */
export const ModeButton = ({ title, tooltip, className, isOn, disabled, onClick }: ModeProps) => (
  <Tooltip contentClassName={styles.tooltip} content={tooltip}>
    <button
      type="button"
      aria-label={title}
      className={classNames(styles.mode, isOn ? styles.cancel : className)}
      disabled={disabled}
      onClick={() => onClick?.()}
    >
      {isOn && <Icon type="cancel" width={14} strokeWidth={2} />}
    </button>
  </Tooltip>
);
