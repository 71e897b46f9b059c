import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Log.module.css";

type Props = {
  title: ReactNode;
  log?: string;
  expanded?: boolean;
  onShowLog: () => void;
  onHideLog: () => void;
};

const ROWS = 30;

/** The text of a log, under a title that opens and closes it. Whoever draws it keeps both. */
export const Log = ({ title, log, expanded, onShowLog, onHideLog }: Props) => {
  const state = expanded ? styles.expanded : styles.hidden;
  return (
    <div className={classNames(styles.logArea, state)}>
      <button
        type="button"
        aria-expanded={Boolean(expanded)}
        className={classNames(styles.title, state)}
        onClick={expanded ? onHideLog : onShowLog}
      >
        {title}
      </button>
      {expanded && (
        <div className={styles.logs}>
          <textarea rows={ROWS} value={log ?? ""} readOnly aria-label="Log" spellCheck={false} />
        </div>
      )}
    </div>
  );
};
