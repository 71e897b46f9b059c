/*
 * Draws the notice of a new transaction: its kind, amount, fee and a link to its details.
 * figuresOf chooses the amount and fee, since stake transactions keep them in other fields than
 * ordinary ones. Following the link dismisses the notice through the same callback as the close
 * button.
 */
import type { ReactElement } from "react";
import { Link } from "react-router";
import { Balance } from "#app/components/shared/Balance/index.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { TransactionNotice } from "#app/reducers/snackbar.ts";
import { CloseButton } from "./CloseButton.tsx";
import type { NotificationProps } from "./Notification.tsx";
import styles from "./Snackbar.module.css";

/**
 * Keyed by the notice's type, like the classes in Snackbar; a type without an entry leaves the
 * label blank.
 */
const typeLabels: Readonly<Record<string, ReactElement>> = {
  sent: <T id="notifications.type.send" m="Sent" />,
  received: <T id="notifications.type.receive" m="Received" />,
  ticketfee: <T id="notifications.type.ticketfee" m="Transferred" />,
  ticket: <T id="notifications.type.ticket" m="Ticket" />,
  vote: <T id="notifications.type.vote" m="Voted" />,
  revocation: <T id="notifications.type.revocation" m="Revoked" />,
};

/** The transaction's amount and fee; for a vote or revocation, the coins that the ticket returned. */
const figuresOf = (transaction: TransactionNotice) => {
  // This check also narrows the type: the ticket fields below can be read only on a stake
  // transaction.
  if (!transaction.isStake) return { amount: transaction.txAmount, fee: transaction.txFee };
  const { type, ticketPrice, ticketTxFee, ticketReturnAmount, spenderTxFee } = transaction;
  // A ticket shows what was paid for it. A vote or revocation shows what came back, with the fee
  // of the spending transaction; the ticket's price stands in only if the returned amount is null
  // or undefined, so a returned 0 stays 0.
  return type === "ticket"
    ? { amount: ticketPrice, fee: ticketTxFee }
    : { amount: ticketReturnAmount ?? ticketPrice, fee: spenderTxFee };
};

type Props = Omit<NotificationProps, "message"> & { message: TransactionNotice };

/**
 * values is taken out only to keep it from reaching CloseButton with the remaining props.
 */
export const Transaction = ({ type, message, values: _, ...closing }: Props) => {
  const { txHash } = message;
  // A fee of 0 or a missing one fails the comparison below, and its row is left out.
  const { amount, fee } = figuresOf(message);
  return (
    <>
      <CloseButton {...closing} />
      <div className={styles.snackbarInformationRow}>
        <div>
          <T id="notification.new" m="New Transaction" />,{" "}
          <span className={styles.snackbarInformationRowTypeBold}>{typeLabels[type]}</span>
        </div>
        <Balance flat amount={amount} classNameWrapper={styles.snackbarInformationRowAmount} />
      </div>
      {fee > 0 && (
        <div className={classNames(styles.snackbarInformationRow, styles.snackbarInformationRowFee)}>
          <T id="notification.transfer.fee" m="Transaction Fee" />
          <Balance flat amount={fee} />
        </div>
      )}
      <div className={styles.snackbarInformationRow}>
        <T id="notification.seeTransactionDetails" m="See Transaction Details" />
        <Tooltip content={txHash} className={styles.snackbarInformationRowTx}>
          <Link to={`/transactions/history/${txHash}`} onClick={closing.onDismissMessage}>
            {txHash}
          </Link>
        </Tooltip>
      </div>
    </>
  );
};
