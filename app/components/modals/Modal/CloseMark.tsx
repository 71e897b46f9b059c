import { classNames } from "#app/du-do/index.ts";
import styles from "./CloseMark.module.css";

/** The close button in a dialog's upper right corner. */
export const CloseMark = ({ onClick }: { onClick?: () => void }) => (
  <button
    type="button"
    aria-label="Close"
    className={classNames(styles.closeMark, "cancel-dragging")}
    onClick={() => onClick?.()}
  />
);
