/*
 * Draws one choice as a card with an icon, a title and a description. The parts are spans, because
 * HTML allows only phrasing content inside a button.
 */
import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./PrivacyOption.module.css";

type Props = {
  title: ReactNode;
  description: ReactNode;
  /**
   * Each value is also looked up as a class in the CSS module through styles[icon], so a new icon
   * needs a class of the same name.
   */
  icon: "standard" | "disabled" | "custom" | "spvOn" | "spvOff";
  onClick: () => void;
  className?: string;
  iconClassName?: string;
  textClassName?: string;
};

/** A card that is a button as a whole. */
export const PrivacyOption = (props: Props) => {
  const { title, description, icon, onClick, className, iconClassName, textClassName } = props;
  return (
    <button type="button" className={classNames(styles.option, className)} onClick={onClick}>
      <span className={classNames(styles.icon, styles[icon], iconClassName)} />
      <span className={classNames(styles.textContainer, textClassName)}>
        <span className={styles.title}>{title}</span>
        <span className={styles.description}>{description}</span>
      </span>
    </button>
  );
};
