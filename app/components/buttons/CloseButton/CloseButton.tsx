import { classNames } from "#app/du-do/index.ts";
import { Button, type ButtonProps } from "../Button/Button.tsx";
import styles from "./CloseButton.module.css";

/** Closes an information dialog. */
export const CloseButton = ({ className, ...props }: ButtonProps) => (
  <Button className={classNames(styles.closeButton, className)} {...props} />
);
