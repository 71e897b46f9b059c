import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./PathButton.module.css";

/** The magnifier button in a path field; the field handles its click. */
export const PathButton = ({ disabled, onClick }: { disabled?: boolean; onClick?: () => void }) => (
  <Tooltip content={<T id="startup.dataDir.tip" m="Select a path" />} contentClassName={styles.tooltip}>
    <button
      type="button"
      className={styles.pathButton}
      aria-label="Select a path"
      disabled={disabled}
      onClick={onClick}
    />
  </Tooltip>
);
