import { useRef, useState } from "react";
import { Input, type InputProps } from "../Input/Input.tsx";

type Props = Omit<InputProps, "onChange"> & { onChange: (text: string) => void };

/** Keeps what is typed to itself until the enter key, or until one leaves the field. */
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
      // before the focus moves: what the text brings up below the field may be the next stop
      onKeyDown={({ key }) => key === "Tab" && commit()}
      onBlur={commit}
    />
  );
};
