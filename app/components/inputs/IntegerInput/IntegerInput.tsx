import type { InputProps } from "../Input/Input.tsx";
import { useCleanedText } from "../Input/useCleanedText.ts";
import { NumericInput } from "../NumericInput/NumericInput.tsx";

/** Digits only. */
export const IntegerInput = (props: InputProps) => {
  const onChange = useCleanedText((typed) => typed.replace(/[^0-9]/g, ""), props);
  return <NumericInput {...props} onChange={onChange} />;
};
