import { box } from "../../../../layout/box.tsx";
import styles from "./ContentContainer.module.css";

/** The heading of a screen: its welcome, and the line under it. */
export const ContentContainer = box("div", styles.contentContainer);
