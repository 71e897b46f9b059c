import { classNames } from "#app/du-do/index.ts";
import { Button, type ButtonProps } from "../Button/Button.tsx";
import styles from "./SlateGrayButton.module.css";

/** A secondary action. */
export const SlateGrayButton = ({ className, ...props }: ButtonProps) => (
  <Button className={classNames(styles.slateGrayButton, className)} {...props} />
);
