import { type RefObject, useEffect } from "react";

/** Calls back whenever the mouse is pressed outside of the element. */
export const useClickOutside = (ref: RefObject<Element | null>, callback: () => void): void => {
  useEffect(() => {
    const onPress = ({ target }: MouseEvent) => {
      if (ref.current && !ref.current.contains(target as Node)) callback();
    };
    document.addEventListener("mousedown", onPress);
    return () => document.removeEventListener("mousedown", onPress);
  }, [ref, callback]);
};
