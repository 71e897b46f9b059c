import { box } from "../box.tsx";
import styles from "./FormContainer.module.css";

/** The body of a form. */
export const FormContainer = box("div", styles.form);
