import { Balance } from "#app/components/shared/index.ts";
import styles from "./FlatBalance.module.css";

/** An amount in the size of the surrounding text. */
export const FlatBalance = ({ amount }: { amount: number }) => (
  <Balance flat amount={amount} classNameWrapper={styles.balance} />
);
