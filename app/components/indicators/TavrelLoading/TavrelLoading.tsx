import { useIntl } from "react-intl";
import { classNames } from "#app/du-do/index.ts";
import styles from "./TavrelLoading.module.css";

/** Shown while a screen's content is loading. */
export const TavrelLoading = ({ hidden, className }: { hidden?: boolean; className?: string }) => (
  <div
    className={classNames(styles.tavrelLoading, className, hidden && styles.hidden)}
    role="progressbar"
    aria-label={useIntl().formatMessage({ id: "loading.content", defaultMessage: "Loading" })}
  />
);
