import type { ReactNode } from "react";
import { classNames, Icon, Tooltip } from "#app/du-do/index.ts";
import styles from "./ModeButton.module.css";

type ModeProps = {
  /** The effect of a click in the current state. */
  title: string;
  tooltip: ReactNode;
  /** The theme provides the image for the inactive state. */
  className?: string;
  isOn?: boolean;
  disabled?: boolean;
  onClick?: () => void;
};

/** Switches a mode on and off. It is a single button in both states, so that it keeps the focus. */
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
