/*
 * Cleans the typed text before the caller sees it: numberIn removes the unit and white space or
 * refuses the text, and the string helpers then restrict the format and the fractional digits.
 */
import { limitFractionalDigits, restrictToStdDecimalNumber } from "#app/helpers/strings.ts";
import type { InputProps } from "../Input/Input.tsx";
import { useCleanedText } from "../Input/useCleanedText.ts";
import { NumericInput } from "../NumericInput/NumericInput.tsx";
import { numberIn } from "../NumericInput/numberIn.ts";

export type FloatInputProps = InputProps & { maxFracDigits?: number };

/** A decimal number, with a point in every language. */
export const FloatInput = ({ maxFracDigits, ...props }: FloatInputProps) => {
  const onChange = useCleanedText((typed) => {
    const number = numberIn(typed, props.unit);
    // Both falsy results pass through unchanged: undefined refuses the text, while an empty text
    // clears the field.
    return number && limitFractionalDigits(restrictToStdDecimalNumber(number), maxFracDigits);
  }, props);
  return <NumericInput {...props} onChange={onChange} />;
};
