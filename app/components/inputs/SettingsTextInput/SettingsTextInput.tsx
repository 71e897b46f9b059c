import { useRef, useState } from "react";
import { Input, type InputProps } from "../Input/Input.tsx";

type Props = Omit<InputProps, "onChange"> & { onChange: (text: string) => void };

/** Reports the typed text only after the enter key, or when the field loses the focus. */
export const SettingsTextInput = ({ value, onChange, ...props }: Props) => {
  const [text, setText] = useState(String(value ?? ""));
  const isEdited = useRef(false);
  const commit = () => {
    if (!isEdited.current) return;
    isEdited.current = false;
    onChange(text);
  };
  return (
    <Input
      {...props}
      value={text}
      onChange={({ target }) => {
        isEdited.current = true;
        setText(target.value);
      }}
      onKeyDownSubmit={commit}
      // on key down, before the focus moves: the change may add a control below the field, which gets the focus next
      onKeyDown={({ key }) => key === "Tab" && commit()}
      onBlur={commit}
    />
  );
};
