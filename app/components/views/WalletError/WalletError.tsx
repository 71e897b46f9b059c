import { Message } from "#app/du-do/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./WalletError.module.css";

/** Explains that the wallet runs on another network than the chosen one, or no longer answers. */
export const WalletError = () => {
  const error = useSelector(selectors.getNetworkError);
  return (
    <div className={styles.view}>
      <Message kind="error" className={styles.content}>
        <h1>
          {error
            ? `${error} Please verify that your tavd is configured correctly and restart.`
            : "We have detected that your wallet has disconnected. Please reload Quelmont to fix this problem."}
        </h1>
      </Message>
    </div>
  );
};
