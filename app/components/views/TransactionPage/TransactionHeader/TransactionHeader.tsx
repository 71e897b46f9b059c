/*
 * Draws the header of the transaction page: an icon, a title, a description and the button that
 * goes back. Icon and title are looked up by type, direction or status in the shared tables of
 * kinds. The description has one form for stake transactions and one for regular ones, chosen by
 * isStake, and both build on the same labelled pair and date.
 */
import type { ReactNode } from "react";
import { goBackHistory } from "#app/actions/application/navigation.ts";
import { SlateGrayButton } from "#app/components/buttons/index.ts";
import { StandaloneHeader } from "#app/components/layout/index.ts";
import { Balance } from "#app/components/shared/index.ts";
import { TRANSACTION_DIR_RECEIVED, TRANSACTION_DIR_SENT, VOTED } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import type {
  NormalizedRegularTransaction,
  NormalizedStakeTransaction,
  NormalizedWalletTransaction,
} from "#app/reducers/grpc/normalizedTransactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { headerIcons, messages } from "./kinds.tsx";
import styles from "./TransactionHeader.module.css";

/**
 * Gives undefined for a kind that has no icon in the table.
 */
const iconOf = (transaction: NormalizedWalletTransaction): string | undefined => {
  if (transaction.isStake) {
    // These three statuses have icons of their own, which take precedence over the type. A live or
    // voted ticket keeps the ticket icon, and a missed one does not.
    const { status, txType } = transaction;
    return headerIcons[["missed", "unmined", "immature"].includes(status) ? status : txType];
  }
  // The order decides if several apply: a mixed transaction that also pays the wallet itself gets
  // the mixed icon. The direction only matters for the type "regular".
  const { mixedTx, selfTx, txType, txDirection } = transaction;
  if (mixedTx) return headerIcons.mixed;
  if (selfTx) return headerIcons.self;
  return headerIcons[txType === "regular" ? txDirection : txType];
};

const Title = ({ transaction }: { transaction: NormalizedWalletTransaction }) => {
  const { txType } = transaction;
  // A regular transaction has its amount as title. Unless it was received, the amount is negated,
  // so an amount of 5 that was sent is shown as -5.
  if (txType === "regular" && !transaction.isStake) {
    const { txDirection, txAmount } = transaction;
    return <Balance title bold amount={txDirection === TRANSACTION_DIR_RECEIVED ? txAmount : -txAmount} />;
  }
  const status = transaction.isStake ? messages[transaction.status] : undefined;
  // Types other than tickets are titled by type, and the status is only a fallback for a type
  // without a name: a vote is titled "Vote", not "Voted". A ticket shows both, such as "Ticket,
  // Live".
  if (txType !== "ticket") return messages[txType] ?? status;
  return (
    <>
      {messages.ticket}
      {status && <>, {status}</>}
    </>
  );
};

const Pair = ({ label, children }: { label?: ReactNode; children: ReactNode }) => (
  <div className={styles.subtitlePair}>
    {label && <div className={styles.subtitleSentfrom}>{label}</div>}
    {children}
  </div>
);

/** A date in the time zone of the settings. */
const Time = ({ value }: { value: number }) => {
  // The selector yields a function, which turns the timestamp into the date that the message
  // formats.
  const tsDate = useSelector(selectors.tsDate);
  return (
    <div className={styles.subtitleDate}>
      <T
        id="txDetails.timestamp"
        m="{timestamp, date, medium} {timestamp, time, medium}"
        values={{ timestamp: tsDate(value) }}
      />
    </div>
  );
};

/**
 * Never changes, so both descriptions share this one element.
 */
const unconfirmed = (
  <Pair>
    <T id="txDetails.unConfirmed" m="Unconfirmed" />
  </Pair>
);

const StakeDescription = ({ transaction }: { transaction: NormalizedStakeTransaction }) => {
  // A ticket that left by any way other than a vote is labelled as missed, which includes revoked
  // ones. The price and the reward are turned into booleans first, because React would draw a bare
  // 0 for a number that is zero.
  const { isPending, status, enterTimestamp, leaveTimestamp, ticketPrice, ticketReward } = transaction;
  return (
    <>
      {isPending ? (
        unconfirmed
      ) : (
        <Pair label={<T id="txDetails.purchasedOn" m="Purchased On" />}>
          <Time value={enterTimestamp} />
        </Pair>
      )}
      {leaveTimestamp && (
        <Pair
          label={
            status === VOTED ? <T id="txDetails.votedOn" m="Voted On" /> : <T id="txDetails.missedOn" m="Missed On" />
          }
        >
          <Time value={leaveTimestamp} />
        </Pair>
      )}
      {Boolean(ticketPrice) && (
        <Pair label={<T id="txDetails.ticketCost" m="Ticket Cost" />}>
          <Balance flat amount={ticketPrice} />
        </Pair>
      )}
      {Boolean(ticketReward) && (
        <Pair label={<T id="txDetails.reward" m="Reward" />}>
          <Balance flat amount={ticketReward} />
        </Pair>
      )}
    </>
  );
};

const RegularDescription = ({ transaction }: { transaction: NormalizedRegularTransaction }) => {
  // The account is taken from the first of the wallet's inputs, even if there are several. With no
  // inputs, the label stays and the name is blank.
  const { txDirection, txInputs, isPending, timestamp } = transaction;
  return (
    <>
      {txDirection === TRANSACTION_DIR_SENT && (
        <Pair label={<T id="txDetails.sentFrom" m="Sent From" />}>
          <div className={styles.subtitleAccount}>{txInputs[0]?.accountName}</div>
        </Pair>
      )}
      {isPending ? (
        unconfirmed
      ) : (
        <Pair>
          <Time value={timestamp} />
        </Pair>
      )}
    </>
  );
};

/** Without a transaction, only the back button is shown. */
export const TransactionHeader = ({ transaction }: { transaction?: NormalizedWalletTransaction }) => {
  // The header is drawn with or without a transaction, so the way back is there even if nothing
  // was found.
  const dispatch = useDispatch();
  return (
    <StandaloneHeader
      title={transaction && <Title transaction={transaction} />}
      iconType={transaction && iconOf(transaction)}
      description={
        transaction && (
          <div className={styles.subtitle}>
            {transaction.isStake ? (
              <StakeDescription transaction={transaction} />
            ) : (
              <RegularDescription transaction={transaction} />
            )}
          </div>
        )
      }
      actionButton={
        <SlateGrayButton className={styles.thinButton} onClick={() => dispatch(goBackHistory())}>
          <T id="txDetails.backBtn" m="Back" />
        </SlateGrayButton>
      }
    />
  );
};
