import { box } from "../../../../../layout/box.tsx";
import styles from "./Container.module.css";

/** The container of a screen. */
export const Container = box("div", styles.container);
