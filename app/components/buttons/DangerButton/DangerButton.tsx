import { classNames } from "#app/du-do/index.ts";
import { Button, type ButtonProps } from "../Button/Button.tsx";
import styles from "./DangerButton.module.css";

/** An action that destroys something. */
export const DangerButton = ({ className, ...props }: ButtonProps) => (
  <Button className={classNames(styles.dangerButton, className)} {...props} />
);
