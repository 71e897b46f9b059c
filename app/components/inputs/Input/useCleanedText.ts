import { useLayoutEffect, useRef } from "react";
import type { InputChange, InputProps } from "./Input.tsx";

/**
 * The change handler of a field that accepts only some characters: it calls the caller's handler with the cleaned text
 * in the event, and not at all if nothing changed or the text is refused.
 */
export const useCleanedText = (clean: (typed: string) => string | undefined, { value, onChange }: InputProps) => {
  const current = useRef("");
  useLayoutEffect(() => {
    current.current = String(value ?? "");
  });
  return (event: InputChange) => {
    const text = clean(event.target.value);
    if (text === undefined || text === current.current) return;
    current.current = text;
    event.target.value = text;
    onChange?.(event);
  };
};
