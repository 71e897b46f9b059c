/*
 * Accepts what numberIn accepts, except numbers with a decimal separator.
 */
import type { InputProps } from "../Input/Input.tsx";
import { useCleanedText } from "../Input/useCleanedText.ts";
import { NumericInput } from "../NumericInput/NumericInput.tsx";
import { numberIn } from "../NumericInput/numberIn.ts";

/** Digits only. */
export const IntegerInput = (props: InputProps) => {
  // "1 234" becomes "1234", but "12.5" fails the match and is refused, not shortened to 12.
  const onChange = useCleanedText((typed) => numberIn(typed, props.unit)?.match(/^\d*$/)?.[0], props);
  return <NumericInput {...props} onChange={onChange} />;
};
