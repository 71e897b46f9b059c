import type { ReactNode } from "react";
import { TruncatedText } from "#app/components/shared/index.ts";
import { classNames } from "#app/du-do/index.ts";
import type { PictureKey } from "#app/style/themes/keys.ts";
import styles from "./ListRow.module.css";

type Props = {
  picture: PictureKey;
  title: ReactNode;
  /** The hash of an invoice or payment, or the funding output of a channel. */
  id: string;
  status: ReactNode;
  date: ReactNode;
  className?: string;
  onClick: () => void;
};

/** In pixels, the same as in the style. */
export const LIST_ROW_HEIGHT = 74;

/** The number of displayed characters of an id. */
const ID_LENGTH = 40;

/** One invoice, payment or channel in a list. */
export const ListRow = ({ picture, title, id, status, date, className, onClick }: Props) => (
  <button type="button" className={classNames(styles.row, className)} onClick={onClick}>
    <span className={styles.picture} style={{ backgroundImage: `var(--${picture})` }} />
    <span className={styles.title}>{title}</span>
    <span className={styles.status}>{status}</span>
    <span className={styles.id}>
      <TruncatedText text={id} max={ID_LENGTH} />
    </span>
    <span className={styles.date}>{date}</span>
  </button>
);
