import { useIntl } from "react-intl";
import styles from "./BackButton.module.css";

/** A cross without a text: whoever wants to explain it puts a tooltip around it. */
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
