import { useIntl } from "react-intl";
import { classNames } from "./classNames.ts";
import styles from "./Spinner.module.css";

type SpinnerProps = { className?: string /** For the blue of a button or another dark ground. */; invert?: boolean };

/** Shows that something is running. */
export const Spinner = ({ className, invert }: SpinnerProps) => (
  <span
    className={classNames(styles.spinner, invert && styles.invert, className)}
    role="status"
    aria-label={useIntl().formatMessage({ id: "loading.content", defaultMessage: "Loading" })}
  />
);
