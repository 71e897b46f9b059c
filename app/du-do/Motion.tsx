import { useInsertionEffect } from "react";
import "./motion.css";

/** Enables or disables animations on the whole page. The system's setting for reduced motion always applies. */
export const Motion = ({ isOn }: { isOn: boolean }) => {
  useInsertionEffect(() => {
    document.documentElement.dataset.motion = isOn ? "on" : "off";
  }, [isOn]);
  return null;
};
