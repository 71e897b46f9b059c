import { TextHighlighted } from "#app/du-do/index.ts";
import { Balance, type BalanceProps } from "../Balance/index.ts";
import styles from "./BalanceDisplay.module.css";

/** An amount with a background. */
export const BalanceDisplay = ({ amount }: Pick<BalanceProps, "amount">) => (
  <TextHighlighted truncate={false} className={styles.textHighlighted}>
    <Balance flat amount={amount} classNameWrapper={styles.balance} classNameUnit={styles.balanceUnit} />
  </TextHighlighted>
);
