import { box } from "../../../../layout/box.tsx";
import styles from "./ButtonsBar.module.css";

/** The buttons at the end of a form. */
export const ButtonsBar = box("div", styles.buttonsBar);
