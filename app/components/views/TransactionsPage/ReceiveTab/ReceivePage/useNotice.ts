import { useEffect, useRef, useState } from "react";

export type Notice = "copied" | "generated";

const SHOWN_MS = 1000;

/** The word over the address: it stays for a second after the last reason to say it. */
export const useNotice = () => {
  const [state, setState] = useState<{ notice: Notice; isShown: boolean }>({ notice: "copied", isShown: false });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return {
    ...state,
    notify: (notice: Notice) => {
      clearTimeout(timer.current);
      setState({ notice, isShown: true });
      timer.current = setTimeout(() => setState({ notice, isShown: false }), SHOWN_MS);
    },
  };
};
