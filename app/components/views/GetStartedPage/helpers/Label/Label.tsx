import { box } from "../../../../layout/box.tsx";
import styles from "./Label.module.css";

/** What a field asks for. */
export const Label = box("div", styles.label);
