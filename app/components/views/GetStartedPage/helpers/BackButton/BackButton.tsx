import { useIntl } from "react-intl";
import styles from "./BackButton.module.css";

/** A close button without a text: wrap it in a tooltip if necessary. */
export const BackButton = ({ onClick }: { onClick?: () => void }) => {
  const { formatMessage } = useIntl();
  return (
    <button
      type="button"
      className={styles.backButton}
      aria-label={formatMessage({ id: "logs.goBack", defaultMessage: "Go back" })}
      onClick={() => onClick?.()}
    />
  );
};
