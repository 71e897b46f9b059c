import { box } from "../../../../layout/box.tsx";
import styles from "./SubTitle.module.css";

/** The subtitle of a screen. */
export const SubTitle = box("p", styles.subTitle);
