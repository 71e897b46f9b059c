import { box } from "../../../../layout/box.tsx";
import styles from "./FormContainer.module.css";

/** The body of a form. */
export const FormContainer = box("div", styles.form);
