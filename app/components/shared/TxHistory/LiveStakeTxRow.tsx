/*
 * Draws the row of a ticket that is unmined, immature or live: the shared ticket summary, then a
 * label for its VSP fee. `feeStatusOf` picks that label from the record and falls back to the
 * number of inputs when no status is stored.
 */
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { feeStatusToStringMap, OLD_VSP, SOLO_PURCHASE, ticketMap } from "./kinds.ts";
import type { TxRowProps } from "./RegularTxRow.tsx";
import { StakeSummary } from "./StakeTxRow.tsx";
import styles from "./TxHistory.module.css";

const feeStatusOf = ({ feeStatus, txInputs }: NormalizedStakeTransaction) => {
  // the first status is 0
  if (feeStatus !== undefined) return feeStatusToStringMap[feeStatus];
  // Two inputs give "Old VSP", one gives "Solo".
  return ticketMap[txInputs.length > 1 ? OLD_VSP : SOLO_PURCHASE];
};

/** A ticket that has not voted yet, with the status of its VSP fee. */
export const LiveStakeTxRow = ({ tx, kind, overview, time }: TxRowProps<NormalizedStakeTransaction>) => {
  const { id, defaultMessage } = feeStatusOf(tx);
  return (
    <div className={classNames(styles.myTickets, overview ? styles.overview : styles.columns)}>
      <StakeSummary {...{ tx, kind, overview, time }} />
      <Tooltip content={<T id="txRow.live.feeStatus.tooltip" m="Fee Status" />} className={styles.feeStatusContainer}>
        <span className={styles.feeStatus}>
          <T id={id} m={defaultMessage} />
        </span>
      </Tooltip>
    </div>
  );
};
