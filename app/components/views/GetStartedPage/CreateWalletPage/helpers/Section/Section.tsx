import { box } from "../../../../../layout/box.tsx";
import styles from "./Section.module.css";

/** A section of a screen. */
export const Section = box("section", styles.section);
