import { Balance } from "#app/components/shared/index.ts";
import styles from "./FlatBalance.module.css";

/** An amount among texts of the same size. */
export const FlatBalance = ({ amount }: { amount: number }) => (
  <Balance flat amount={amount} classNameWrapper={styles.balance} />
);
