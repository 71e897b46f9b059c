import { useInsertionEffect } from "react";
import "./motion.css";

/** Tells the whole page whether it may move. The system's wish for less motion holds in any case. */
export const Motion = ({ isOn }: { isOn: boolean }) => {
  useInsertionEffect(() => {
    document.documentElement.dataset.motion = isOn ? "on" : "off";
  }, [isOn]);
  return null;
};
