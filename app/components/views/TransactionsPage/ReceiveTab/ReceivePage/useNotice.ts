import { useEffect, useRef, useState } from "react";

export type Notice = "copied" | "generated";

const SHOWN_MS = 1000;
/**
 * The duration of the CSS transition: the text is removed only afterwards, so that the notice does not collapse before.
 */
const FADING_MS = 500;

/** The notice above the address, which disappears one second after the last trigger. */
export const useNotice = () => {
  const [state, setState] = useState<{ notice?: Notice; isShown: boolean }>({ isShown: false });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const forget = () => setState({ isShown: false });
  const fade = (notice: Notice) => {
    setState({ notice, isShown: false });
    timer.current = setTimeout(forget, FADING_MS);
  };
  return {
    ...state,
    notify: (notice: Notice) => {
      clearTimeout(timer.current);
      setState({ notice, isShown: true });
      timer.current = setTimeout(fade, SHOWN_MS, notice);
    },
  };
};
