/*
 * Adds the styles of number fields to Input. It cleans no text: FloatInput and IntegerInput pass
 * in a change handler that does.
 */
import { classNames } from "#app/du-do/index.ts";
import { Input, type InputProps } from "../Input/Input.tsx";
import styles from "./NumericInput.module.css";

/**
 * The caller's classes are added to the numeric ones, not put in their place.
 */
export const NumericInput = ({ inputClassNames, unitAreaClassName, ...props }: InputProps) => (
  <Input
    {...props}
    inputClassNames={classNames(styles.numericInput, inputClassNames)}
    unitAreaClassName={classNames(styles.numericInputUnitArea, unitAreaClassName)}
  />
);
