import { box } from "../../../../layout/box.tsx";
import styles from "./Input.module.css";

/** The container of a field. */
export const Input = box("div", styles.input);
