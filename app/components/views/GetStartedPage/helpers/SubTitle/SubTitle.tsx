import { box } from "../../../../layout/box.tsx";
import styles from "./SubTitle.module.css";

/** Says below the title what the screen asks. */
export const SubTitle = box("p", styles.subTitle);
