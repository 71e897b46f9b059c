import { withVisibleLetters } from "#app/helpers/strings.ts";
import styles from "./MessageText.module.css";

/** A whole message. Its field has a single line: a stranger's text could have a beginning and an end that hide the rest. */
export const MessageText = ({ children }: { children: string }) => (
  <div className={styles.text}>{withVisibleLetters(children)}</div>
);
