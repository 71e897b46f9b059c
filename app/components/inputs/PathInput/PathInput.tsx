/*
 * A styled text field for a path that is typed. Its onChange gets the text itself, not the change
 * event, and the path isn't checked here.
 */
import { classNames } from "#app/du-do/index.ts";
import { Input, type InputProps } from "../Input/Input.tsx";
import styles from "./PathInput.module.css";

type Props = Omit<InputProps, "onChange"> & { onChange?: (path: string) => void };

export const PathInput = ({ onChange, className, ...props }: Props) => (
  <Input
    {...props}
    className={classNames(styles.pathInput, className)}
    onChange={({ target }) => onChange?.(target.value)}
  />
);
