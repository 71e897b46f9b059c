import type { ReactNode } from "react";
import { CopyToClipboardButton } from "#app/components/buttons/CopyToClipboardButton/CopyToClipboardButton.tsx";
import { classNames } from "#app/du-do/index.ts";
import styles from "./UnsignedTx.module.css";

/** An unsigned transaction in hexadecimal, for signing elsewhere. */
export const UnsignedTx = ({ tx, title }: { tx: string; title?: ReactNode }) => (
  <div className={styles.txArea}>
    <div className={styles.txTitle}>{title}</div>
    <div className={classNames(styles.tx, "mono")}>{tx}</div>
    <CopyToClipboardButton textToCopy={tx} className={styles.copyIcon} />
  </div>
);
