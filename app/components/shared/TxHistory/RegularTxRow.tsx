/*
 * Draws the row of a transaction that is not a ticket: icon, signed amount, the accounts or
 * addresses involved, and the time. `RegularTxRow` gets its icon name from `kind`, while the sign
 * and the direction lines follow `txDirection`. `directionOf` builds those lines from
 * `TxDirection`, which shortens long names in the middle. `TxRowProps` is shared with the ticket
 * rows.
 */
import type { ReactNode } from "react";
import { useIntl } from "react-intl";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedRegularTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { Balance } from "../Balance/index.ts";
import { TruncatedText } from "../TruncatedText/index.ts";
import { iconTooltipByType, otherIconTooltip } from "./kinds.ts";
import styles from "./TxHistory.module.css";

export type TxRowProps<Tx> = {
  tx: Tx;
  kind: string;
  overview?: boolean;
  /**
   * Already formatted by `TxRow`, which leaves it undefined when the timestamp is missing or 0.
   */
  time?: string;
  /** The time of a ticket's vote or revocation. */
  leaveTime?: string;
};

/** A regular transaction. */
export const RegularTxRow = ({ tx, kind, overview, time }: TxRowProps<NormalizedRegularTransaction>) => {
  const { formatMessage } = useIntl();
  // A kind without an entry of its own, such as "coinbase", is called "Transaction".
  const name = formatMessage(iconTooltipByType[kind] ?? otherIconTooltip);
  return (
    <div className={classNames(styles.info, overview && styles.overviewInfo)}>
      <Tooltip content={name} placement="right" className={styles.iconContainer}>
        <span className={classNames(styles.icon, styles[kind])} role="img" aria-label={name} />
      </Tooltip>
      <Balance
        amount={tx.txDirection === "received" ? tx.txAmount : -tx.txAmount}
        classNameWrapper={styles.amountValue}
      />
      <div className={classNames(styles.txDirection, "flex-row")}>{directionOf(tx, overview ? 10 : 20)}</div>
      {!tx.isPending && <div className={styles.timeDateSpacer}>{time}</div>}
    </div>
  );
};

const directionOf = (tx: NormalizedRegularTransaction, max: number): ReactNode => {
  switch (tx.txDirection) {
    case "ticketfee":
      return (
        <>
          <TxDirection account={tx.txAccountNameDebited} max={max} />
          <TxDirection account={tx.txAccountNameCredited} max={max} isCred />
        </>
      );
    case "sent":
      return (
        <>
          <TxDirection account={tx.txAccountName} max={20} />
          <TxDirection account={paidAddresses(tx)} max={max} isCred />
        </>
      );
    case "received":
      return <TxDirection account={tx.txAccountName} max={max} isCred />;
  }
};

/**
 * The addresses are joined before they are shortened, so two of 35 characters make a text of 71,
 * of which a limit of 20 keeps the first 10 and the last 10.
 */
const paidAddresses = ({ outputs }: NormalizedRegularTransaction) =>
  outputs
    .filter(({ isChange }) => !isChange)
    .map(({ address }) => address)
    .join(" ");

/**
 * `isCred` selects "to" instead of "From"; a missing account name becomes an empty text.
 */
const TxDirection = ({ account = "", max, isCred }: { account?: string; max: number; isCred?: boolean }) => {
  const acc = (
    <span key="acc" className={styles.accountName}>
      <TruncatedText text={account} max={max} />
    </span>
  );
  return (
    <div className={classNames(styles.direction, isCred && styles.isCred)}>
      {isCred ? (
        <T id="txHistory.out.tx" m="to {acc}" values={{ acc }} />
      ) : (
        <T id="txHistory.in.tx" m="From {acc}" values={{ acc }} />
      )}
    </div>
  );
};
