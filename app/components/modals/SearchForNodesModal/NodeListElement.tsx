/*
 * Draws one node as a list row with its alias, its key and a select button. A click counts only on
 * that button, not on the rest of the row.
 */
import { TruncatedText } from "#app/components/shared/TruncatedText/index.ts";
import styles from "./NodeListElement.module.css";

type Props = { alias: string; pubKey: string; onNodeSelected: (pubKey: string) => void };

/**
 * Limits just the displayed text; onNodeSelected still gets the complete key.
 */
const KEY_LENGTH = 8;

export const NodeListElement = ({ alias, pubKey, onNodeSelected }: Props) => (
  <div className={styles.listElement}>
    <span className={styles.square} />
    <div className={styles.content}>
      <div className={styles.alias}>{alias}</div>
      <div className={styles.pubKey}>
        <TruncatedText text={pubKey} max={KEY_LENGTH} />
      </div>
    </div>
    <button
      type="button"
      aria-label="Select Node"
      className={styles.selectButton}
      onClick={() => onNodeSelected(pubKey)}
    >
      <span className={styles.icon} />
    </button>
  </div>
);
