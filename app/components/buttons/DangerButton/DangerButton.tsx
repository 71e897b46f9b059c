import { classNames } from "#app/du-do/index.ts";
import { Button, type ButtonProps } from "../Button/Button.tsx";
import styles from "./DangerButton.module.css";

/** A button for a destructive action. */
export const DangerButton = ({ className, ...props }: ButtonProps) => (
  <Button className={classNames(styles.dangerButton, className)} {...props} />
);
