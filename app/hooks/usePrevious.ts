import { useEffect, useRef } from "react";

/** The value of the previous render; undefined in the first one. */
export const usePrevious = <T>(value: T): T | undefined => {
  const previous = useRef<T>(undefined);
  useEffect(() => {
    previous.current = value;
  });
  return previous.current;
};
