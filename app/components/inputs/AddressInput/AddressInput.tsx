import { Input, type InputProps } from "../Input/Input.tsx";
import { useCleanedText } from "../Input/useCleanedText.ts";

/** Ignores surrounding white space, because its text is usually pasted. */
export const AddressInput = (props: InputProps) => {
  const onChange = useCleanedText((typed) => typed.trim(), props);
  return <Input {...props} onChange={onChange} />;
};
