import { withVisibleLetters } from "#app/helpers/strings.ts";
import styles from "./MessageText.module.css";

/** Many blanks in a row, written as codes, would fill the box. */
const withoutRepeatedCodes = (text: string) => text.replace(/(\\u\{\w+\})\1+/g, "$1…");

/** A whole message, for which a field has too little room: a stranger's could begin and end so as to hide the rest. */
export const MessageText = ({ children }: { children: string }) => (
  <div className={styles.text}>{withoutRepeatedCodes(withVisibleLetters(children))}</div>
);
