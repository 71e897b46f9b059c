import { box } from "../../../../../layout/box.tsx";
import styles from "./Container.module.css";

/** One screen. */
export const Container = box("div", styles.container);
