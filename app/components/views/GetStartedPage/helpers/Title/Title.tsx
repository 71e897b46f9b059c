import { box } from "../../../../layout/box.tsx";
import styles from "./Title.module.css";

/** The title of a screen. */
export const Title = box("h1", styles.title);
