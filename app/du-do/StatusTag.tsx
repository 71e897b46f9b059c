/*
 * Shows a short text behind a coloured mark. A table maps each type to a tone, which names a class
 * of the stylesheet, and to an icon; the component looks up both and draws the mark accordingly.
 */
import type { ReactNode } from "react";
import { classNames } from "./classNames.ts";
import { Icon } from "./Icon.tsx";
import type { IconType } from "./iconPaths.ts";
import styles from "./StatusTag.module.css";

/** Colour and mark of each type. */
const types = {
  blackTime: ["black", "clock"],
  blueTime: ["blue", "clock"],
  yellowTime: ["yellow", "clock"],
  bluePending: ["blue", "pending"],
  greenCheck: ["green", "check"],
  blueNegative: ["blue", "minus"],
  grayNegative: ["gray", "minus"],
  orangeNegativeCircled: ["orange", "cancel"],
} as const satisfies Record<string, readonly [tone: string, mark: IconType]>;

/**
 * Derived from the table, so a new entry there extends the type as well.
 */
export type StatusTagType = keyof typeof types;

type StatusTagProps = { type: StatusTagType; text: ReactNode; className?: string };

/** A status in one word. */
export const StatusTag = ({ type, text, className }: StatusTagProps) => {
  // For example, bluePending gives "blue" and "pending": an icon 12 wide inside a blue mark. A
  // clock is drawn without that surrounding element and takes the tone itself.
  const [tone, mark] = types[type];
  return (
    <span className={classNames(styles.tag, className)}>
      {mark === "clock" ? (
        <Icon type={mark} width={16} strokeWidth={2.2} className={classNames(styles.clock, styles[tone])} />
      ) : (
        <span className={classNames(styles.mark, styles[tone])}>
          <Icon type={mark} width={mark === "pending" ? 12 : 10} strokeWidth={mark === "pending" ? 3 : 3.5} />
        </span>
      )}
      {text}
    </span>
  );
};
