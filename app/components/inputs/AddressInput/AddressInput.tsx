import { Input, type InputProps } from "../Input/Input.tsx";
import { useCleanedText } from "../Input/useCleanedText.ts";

/** For what is mostly pasted: white space around it doesn't count. */
export const AddressInput = (props: InputProps) => {
  const onChange = useCleanedText((typed) => typed.trim(), props);
  return <Input {...props} onChange={onChange} />;
};
