import { classNames } from "#app/du-do/index.ts";
import { Button, type ButtonProps } from "../Button/Button.tsx";
import styles from "./InvisibleButton.module.css";

/** A button for a secondary action without a background: Cancel, Skip, Back. */
export const InvisibleButton = ({ className, ...props }: ButtonProps) => (
  <Button className={classNames(styles.invisibleButton, className)} {...props} />
);
