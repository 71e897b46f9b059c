/*
 * Builds the list of facts at the top of the transaction page, from the hash and status down to
 * the fee and the VSP. Most rows depend on the kind of transaction: fields that only tickets,
 * votes and revocations have are read after a check of isStake, which also narrows the type. A
 * vote shows its choices where other transactions show addresses. What the VSP row needs is
 * collected in a rest object and passed on unread.
 */
import { Balance, ExternalLink } from "#app/components/shared/index.ts";
import { TICKET, TRANSACTION_DIR_RECEIVED, VOTE } from "#app/constants/quelmont.ts";
import { MaxNonWalletOutputs } from "#app/constants/tavrel.ts";
import { T } from "#app/i18n/T.tsx";
import type {
  NormalizedStakeTransaction,
  NormalizedWalletTransaction,
} from "#app/reducers/grpc/normalizedTransactions.ts";
import { DetailRow, DetailsLink } from "./DetailRow.tsx";
import type { NonWalletPart } from "./nonWalletParts.tsx";
import styles from "./TransactionContent.module.css";
import type { TransactionContentProps } from "./TransactionContent.tsx";
import { VoteRows } from "./VoteRows.tsx";
import { VSPStatus, type VSPStatusProps } from "./VSPStatus.tsx";

type Known = Pick<TransactionContentProps, "currentBlockHeight" | "agendas" | "getAgendaSelectedChoice">;
type Props = Known &
  VSPStatusProps & { transaction: NormalizedWalletTransaction; nonWalletOutputs: readonly NonWalletPart[] };

/**
 * A received payment shows no fee, and neither does a vote. The VSP host is shown for tickets and
 * votes that have one, but the status at the VSP for tickets only.
 */
export const Summary = ({
  transaction,
  nonWalletOutputs,
  currentBlockHeight,
  agendas,
  getAgendaSelectedChoice,
  ...vsp
}: Props) => {
  const { txHash, txUrl, txType } = transaction;
  // Stake transactions never count as received here, so a ticket or revocation keeps its fee row.
  const isReceived = !transaction.isStake && transaction.txDirection === TRANSACTION_DIR_RECEIVED;
  return (
    <dl className={styles.top}>
      <DetailRow label={<T id="txDetails.transactionLabel" m="Transaction" />}>
        <ExternalLink href={txUrl}>{txHash}</ExternalLink>
      </DetailRow>
      <Status transaction={transaction} currentBlockHeight={currentBlockHeight} />
      {transaction.isStake && <OtherHalf transaction={transaction} />}
      {transaction.isStake && txType === VOTE ? (
        <VoteRows {...{ transaction, agendas, getAgendaSelectedChoice }} />
      ) : (
        <Addresses own={transaction.txOutputs} others={nonWalletOutputs} />
      )}
      {!isReceived && txType !== VOTE && (
        <DetailRow label={<T id="txDetails.transactionFeeLabel" m="Transaction fee" />}>
          <Balance flat amount={feeOf(transaction)} />
        </DetailRow>
      )}
      {transaction.isStake && txType !== "revocation" && transaction.ticketTx.vspHost && (
        <>
          <DetailRow label={<T id="txDetails.vspHost" m="VSP host" />}>{transaction.ticketTx.vspHost}</DetailRow>
          {txType === "ticket" && <VSPStatus txHash={txHash} {...vsp} />}
        </>
      )}
    </dl>
  );
};

/**
 * A ticket and the transaction that spends it each have a fee of their own, and the record of
 * either one carries both. A revocation with a spenderTxFee of 700 therefore shows 0.000007,
 * whatever its ticket cost to send.
 */
const feeOf = (transaction: NormalizedWalletTransaction): number => {
  if (!transaction.isStake) return transaction.txFee;
  return transaction.txType === TICKET ? transaction.ticketTxFee : transaction.spenderTxFee;
};

/**
 * Confirmations are the blocks on top of the transaction's own: at a current height of 100, height
 * 99 gives 1, and height 100 gives 0, which reads as awaiting approval. Until the current height
 * is known it counts as 0, and the lower bound keeps the result from going negative. Without a
 * positive height, the word "Confirmed" stands without a number.
 */
const Status = ({ transaction, currentBlockHeight = 0 }: Pick<Props, "transaction" | "currentBlockHeight">) => {
  const { isPending, height } = transaction;
  return (
    <div className={styles.topRow}>
      <dt className={styles.name}>
        {isPending ? (
          <span className={styles.indicatorPending}>
            <T id="txDetails.indicatorPending" m="Pending" />
          </span>
        ) : (
          <span className={styles.indicatorConfirmed}>
            <T id="txDetails.indicatorConfirmed" m="Confirmed" />
          </span>
        )}
      </dt>
      <dd className={styles.value}>
        {!isPending && height > 0 && (
          <T
            id="transaction.confirmationHeight"
            m="{confirmations, plural, =0 {Mined, block awaiting approval} one {# confirmation} other {# confirmations}}"
            values={{ confirmations: Math.max(0, currentBlockHeight - height) }}
          />
        )}
      </dd>
    </div>
  );
};

/** The ticket of a vote, or the vote of a ticket. */
const OtherHalf = ({ transaction }: { transaction: NormalizedStakeTransaction }) => {
  const { txHash, txType, ticketHash, spenderHash } = transaction;
  // Votes and revocations both point back to their ticket. If the ticket hash is the transaction's
  // own hash, the link is left out, since it would lead to the page that is already open.
  if (txType !== "ticket") {
    return (
      <DetailRow label={<T id="txDetails.ticketSpent" m="Ticket Spent" />}>
        {ticketHash !== txHash && <DetailsLink from={txHash} to={ticketHash} />}
      </DetailRow>
    );
  }
  // A ticket that has not been spent has no spender hash, and then gets no row.
  return (
    spenderHash && (
      <DetailRow label={<T id="txDetails.spendingTx" m="Spending Tx" />}>
        <DetailsLink from={txHash} to={spenderHash} />
      </DetailRow>
    )
  );
};

type AddressesProps = { own: NormalizedWalletTransaction["txOutputs"]; others: readonly NonWalletPart[] };

/**
 * The label counts the addresses of both lists, even if the notice replaces those of others: 1 own
 * and 11 others make 12, so the label is plural. The wallet's own addresses are listed in either
 * case.
 */
const Addresses = ({ own, others }: AddressesProps) => (
  <DetailRow
    valueClassName={styles.nonFlex}
    label={
      <T
        id="txDetails.toAddress"
        m="{addressCount, plural, one {To address} other {To addresses} }"
        values={{ addressCount: own.length + others.length }}
      />
    }
  >
    {own.map(({ address, index }) => (
      <div key={index}> {address} </div>
    ))}
    {others.length > MaxNonWalletOutputs ? (
      <T
        id="txDetails.tooManyNonWalletOutputsAddresses"
        m="Please use the txid link above to see all non-wallet addresses on dazoruv."
      />
    ) : (
      others.map(({ key, address }) => <div key={`other ${key}`}> {address} </div>)
    )}
  </DetailRow>
);
