/*
 * Draws a pair of buttons and reports which side was chosen. It holds no state, so the highlight
 * moves only once the parent passes a new `activeButton`, as `TextToggle` does.
 */
import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Toggle.module.css";

export type Side = "left" | "right";

export type ToggleProps = {
  leftText: ReactNode;
  rightText: ReactNode;
  activeButton?: Side;
  onClick: (side: Side) => void;
  className?: string;
  childClassName?: string;
};

const places = { left: styles.textToggleButtonLeft, right: styles.textToggleButtonRight };

/** Two buttons, one of which is active; only the other one reacts to clicks. */
export const Toggle = ({ leftText, rightText, activeButton, onClick, className, childClassName }: ToggleProps) => {
  // Comparing with `other` instead of `name` matters when no side is active: then neither button
  // reports a click. With "left" active, the right button reports "right".
  const side = (name: Side, other: Side, text: ReactNode) => (
    <button
      type="button"
      className={classNames(places[name], childClassName, activeButton === name && styles.textToggleButtonActive)}
      aria-pressed={activeButton === name}
      onClick={() => activeButton === other && onClick(name)}
    >
      {text}
    </button>
  );
  return (
    <div className={classNames(styles.textToggle, styles.isRow, className)}>
      {side("left", "right", leftText)}
      {side("right", "left", rightText)}
    </div>
  );
};
