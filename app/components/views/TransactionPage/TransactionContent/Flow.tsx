/*
 * Draws a transaction's inputs and outputs side by side, with the wallet's own entries above those
 * of others in each column. Entries of both kinds are first turned into the same line shape, so
 * that one list component can draw them. The wallet's entries come from the transaction itself,
 * while those of others arrive as props with their amounts already rendered.
 */
import type { ReactNode } from "react";
import { Balance, TruncatedText } from "#app/components/shared/index.ts";
import { TRANSACTION_DIR_SENT, VOTE } from "#app/constants/quelmont.ts";
import { MaxNonWalletOutputs } from "#app/constants/tavrel.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { NonWalletPart } from "./nonWalletParts.tsx";
import styles from "./TransactionContent.module.css";

const SHOWN_CHARACTERS = 18;

/**
 * The key has to be unique within one list only. Wallet entries and those of others may share
 * numbers, because they are drawn by separate lists.
 */
type Line = { key: number | string; text: ReactNode; amount: ReactNode };

/** Truncated in the middle, because people compare the ends. */
const shortened = (text: string) => <TruncatedText text={text} max={SHOWN_CHARACTERS} showTooltip />;

/**
 * For an input, the address is "prevTxId:outputIndex", so cutting out the middle keeps the output
 * index at the end in view.
 */
const fromOthers = ({ key, address, amount }: NonWalletPart): Line => ({ key, text: shortened(address), amount });

type ListProps = { title: ReactNode; lines: readonly Line[]; isNonWallet?: boolean; children?: ReactNode };

/**
 * The children stand above the lines and also count as content for the title's style. A caller
 * with nothing to add must pass a falsy child, as an element that draws nothing would still give
 * the title its non-empty style.
 */
const List = ({ title, lines, isNonWallet, children }: ListProps) => (
  <div>
    <h3 className={lines.length > 0 || children ? styles.overviewTitleConsumed : styles.overviewTitleEmpty}>{title}</h3>
    {children}
    {lines.map(({ key, text, amount }) => (
      <div key={key} className={styles.row}>
        <span className={classNames(styles.address, isNonWallet && styles.nonWallet)}>{text}</span>
        <span className={styles.amount}>{amount}</span>
      </div>
    ))}
  </div>
);

type Props = {
  transaction: NormalizedWalletTransaction;
  inputs: readonly NonWalletPart[];
  outputs: readonly NonWalletPart[];
};

/** The inputs and outputs of a transaction. */
export const Flow = ({ transaction, inputs, outputs }: Props) => {
  const { txInputs, txOutputs, txType } = transaction;
  const isSent = !transaction.isStake && transaction.txDirection === TRANSACTION_DIR_SENT;
  // The limit itself is still listed. With a limit of 10, 10 outputs are drawn, while 11 are
  // replaced as a whole by the notice.
  const areTooMany = outputs.length > MaxNonWalletOutputs;

  const ownInputs = txInputs.map(({ accountName, amount, index }) => ({
    key: index,
    text: shortened(accountName),
    amount: <Balance amount={amount} />,
  }));
  // In a sent transaction, an output that belongs to the wallet is what came back, so it is
  // labelled as change. Otherwise the account name is used, or the address if that name is empty.
  const ownOutputs = txOutputs.map(({ accountName, address, amount, index }) => ({
    key: index,
    text: isSent ? "change" : shortened(accountName || address),
    amount: <Balance amount={amount} />,
  }));
  // A vote's input from outside the wallet has no payer to show, so its text is replaced after the
  // spread, which keeps its key and amount.
  const otherInputs = inputs.map((input) =>
    txType === VOTE
      ? { ...fromOthers(input), text: <T id="txDetails.nonWalletInputs.Stakebase" m="Stakebase" /> }
      : fromOthers(input),
  );

  return (
    <section className={styles.io}>
      <h2 className={styles.title}>
        <T id="txDetails.io.title" m="I/O Details" />
      </h2>
      <div className={styles.overview}>
        <div className={styles.inputs}>
          <div className={styles.inputArea}>
            <List title={<T id="txDetails.walletInputs" m="Wallet Inputs" />} lines={ownInputs} />
            <List title={<T id="txDetails.nonWalletInputs" m="Non Wallet Inputs" />} lines={otherInputs} isNonWallet />
          </div>
        </div>
        <div className={styles.inputArrow} />
        <div className={styles.outputs}>
          <div className={styles.outputArea}>
            <List title={<T id="txDetails.walletOutputs" m="Wallet Outputs" />} lines={ownOutputs} />
            <List
              title={<T id="txDetails.nonWalletOutputs" m="Non Wallet Outputs" />}
              lines={areTooMany ? [] : outputs.map(fromOthers)}
              isNonWallet
            >
              {areTooMany && (
                <p className={styles.row}>
                  <T
                    id="txDetails.tooManyNonWalletOutputs"
                    m="Please use the txid link above to see all non-wallet outputs on dazoruv."
                  />
                </p>
              )}
            </List>
          </div>
        </div>
      </div>
    </section>
  );
};
