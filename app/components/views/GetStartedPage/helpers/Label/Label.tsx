import { box } from "../../../../layout/box.tsx";
import styles from "./Label.module.css";

/** The label of a field. */
export const Label = box("div", styles.label);
