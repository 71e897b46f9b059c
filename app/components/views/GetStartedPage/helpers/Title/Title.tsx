import { box } from "../../../../layout/box.tsx";
import styles from "./Title.module.css";

/** What a screen is called. */
export const Title = box("h1", styles.title);
