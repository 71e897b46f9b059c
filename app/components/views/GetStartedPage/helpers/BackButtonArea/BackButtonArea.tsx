import { box } from "../../../../layout/box.tsx";
import styles from "./BackButtonArea.module.css";

/** The corner with the button that leaves a screen. */
export const BackButtonArea = box("div", styles.backButtonArea);
