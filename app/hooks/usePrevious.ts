import { useEffect, useRef } from "react";

/** What the value was when the component was last drawn; nothing the first time. */
export const usePrevious = <T>(value: T): T | undefined => {
  const previous = useRef<T>(undefined);
  useEffect(() => {
    previous.current = value;
  });
  return previous.current;
};
