import { type ReactNode, useLayoutEffect, useRef } from "react";
import { useIntl } from "react-intl";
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

/** Scrolls to the end when the text grows, unless the user has scrolled up. */
const LogText = ({ text }: { text: string }) => {
  const area = useRef<HTMLTextAreaElement>(null);
  const isAtEnd = useRef(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new text moves the end
  useLayoutEffect(() => {
    if (isAtEnd.current) area.current?.scrollTo({ top: area.current.scrollHeight });
  }, [text]);
  return (
    <textarea
      ref={area}
      rows={ROWS}
      value={text}
      readOnly
      aria-label={useIntl().formatMessage({ id: "logs.text", defaultMessage: "Log" })}
      spellCheck={false}
      onScroll={({ currentTarget: { scrollTop, scrollHeight, clientHeight } }) => {
        isAtEnd.current = scrollHeight - clientHeight - scrollTop < 10;
      }}
    />
  );
};

/** A log with a title that expands and collapses it. A controlled component. */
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
          <LogText text={log ?? ""} />
        </div>
      )}
    </div>
  );
};
