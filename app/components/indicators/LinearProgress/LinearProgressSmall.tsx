/*
 * Draws a bar filled by the position of `value` in its range: 150 between 100 and 300 gives 25%.
 * Nothing is clamped here, so the caller must keep the value in range and `max` above `min`, or
 * the width is no valid share.
 */
import { classNames } from "#app/du-do/index.ts";
import styles from "./LinearProgressSmall.module.css";

type Props = {
  /** From `min` to `max`; `max` is above `min`. */
  value: number;
  min: number;
  max: number;
  className?: string;
  barClassName?: string;
  ariaLabel?: string;
};

export const LinearProgressSmall = ({ value, min, max, className, barClassName, ariaLabel = "Progress" }: Props) => (
  <div
    className={classNames(styles.linearProgress, styles.small, className)}
    role="progressbar"
    aria-label={ariaLabel}
    aria-valuemin={min}
    aria-valuemax={max}
    aria-valuenow={value}
  >
    <div
      className={classNames(styles.linearProgressBar, barClassName)}
      style={{ width: `${((value - min) / (max - min)) * 100}%` }}
    />
  </div>
);
