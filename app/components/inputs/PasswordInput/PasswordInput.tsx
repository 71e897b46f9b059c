/*
 * Switches an Input between the password and text types with a button inside the field. The
 * visibility belongs to each field and starts as hidden; the text itself stays with the caller.
 */
import { Button, classNames } from "#app/du-do/index.ts";
import { Input, type InputProps } from "../Input/Input.tsx";
import styles from "./PasswordInput.module.css";
import { usePasswordInput } from "./usePasswordInput.ts";

/**
 * The type is omitted because the visibility decides it.
 */
type Props = Omit<InputProps, "type"> & { hideToggleButton?: boolean };

/** Hides its text unless the user wants to see it. */
export const PasswordInput = ({ hideToggleButton, children, ...props }: Props) => {
  const { isPasswordVisible, togglePasswordVisibility } = usePasswordInput();
  return (
    <Input {...props} type={isPasswordVisible ? "text" : "password"}>
      {!hideToggleButton && (
        <Button
          kind="secondary"
          aria-label="Toggle Passsword Visibility"
          aria-pressed={isPasswordVisible}
          className={classNames(styles.showPasswordButton, !isPasswordVisible && styles.hide)}
          onClick={(event) => {
            // Inside a form, a button's default action can be to submit it, which showing the
            // password must not do.
            event.preventDefault();
            togglePasswordVisibility();
          }}
        />
      )}
      {children}
    </Input>
  );
};
