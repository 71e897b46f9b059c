import { box } from "../../../../layout/box.tsx";
import styles from "./Row.module.css";

/** One field of a form: its `Label` and its `Input`. */
export const Row = box("div", styles.row);
