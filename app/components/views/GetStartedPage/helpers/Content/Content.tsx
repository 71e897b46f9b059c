import { box } from "../box.tsx";
import styles from "./Content.module.css";

/** The main text of a screen. */
export const Content = box("section", styles.content);
