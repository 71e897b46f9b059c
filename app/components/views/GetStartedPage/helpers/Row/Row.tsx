import { box } from "../../../../layout/box.tsx";
import styles from "./Row.module.css";

/** One row of a form: a `Label` and an `Input`. */
export const Row = box("div", styles.row);
