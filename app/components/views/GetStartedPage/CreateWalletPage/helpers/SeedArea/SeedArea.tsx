import { box } from "../../../../../layout/box.tsx";
import styles from "./SeedArea.module.css";

/** The container of a seed, as words or as one text. */
export const SeedArea = box("div", styles.seedArea);
