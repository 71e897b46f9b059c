import { useEffect, useRef, useState } from "react";

export type Notice = "copied" | "generated";

const SHOWN_MS = 1000;
/** As long as the style's transition: a notice that lost its text at once would collapse before it has faded. */
const FADING_MS = 500;

/** The word over the address: it stays for a second after the last reason to say it. */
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
