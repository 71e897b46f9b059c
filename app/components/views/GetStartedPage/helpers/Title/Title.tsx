import { box } from "../box.tsx";
import styles from "./Title.module.css";

/** What a screen is called. */
export const Title = box("h1", styles.title);
