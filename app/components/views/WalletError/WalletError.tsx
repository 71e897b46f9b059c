import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./WalletError.module.css";

/** The wallet runs on another network than the chosen one, or no longer answers. */
export const WalletError = () => {
  const error = useSelector(selectors.getNetworkError);
  return (
    <div className={styles.view}>
      <div className={styles.content}>
        <p>
          {error
            ? `${error} Please verify that your tavd is configured correctly and restart.`
            : "We have detected that your wallet has disconnected. Please reload Quelmont to fix this problem."}
        </p>
      </div>
    </div>
  );
};
