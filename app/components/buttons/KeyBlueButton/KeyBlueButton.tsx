import { classNames } from "#app/du-do/index.ts";
import { Button, type ButtonProps } from "../Button/Button.tsx";
import styles from "./KeyBlueButton.module.css";

/** The primary action. */
export const KeyBlueButton = ({ className, ...props }: ButtonProps) => (
  <Button className={classNames(styles.keyBlueButton, className)} {...props} />
);
