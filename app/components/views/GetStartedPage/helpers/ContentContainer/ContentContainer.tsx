import { box } from "../../../../layout/box.tsx";
import styles from "./ContentContainer.module.css";

/** The heading of a screen, with a line of text below it. */
export const ContentContainer = box("div", styles.contentContainer);
