/*
 * Shows the unspent outputs of a selected account in a dialog. useListUtxo supplies the account
 * and the state of its request, from which ListUTXOsModal draws the account choice, the list, a
 * spinner until there is a result, and the failure text. Outputs asks useVisibleRows which slice
 * of the list to draw, and rowOf converts just that slice into table rows.
 */
import { type CSSProperties, useRef } from "react";
import { CopyToClipboardButton } from "#app/components/buttons/CopyToClipboardButton/CopyToClipboardButton.tsx";
import { AccountsSelect } from "#app/components/inputs/AccountsSelect/AccountsSelect.tsx";
import { Balance } from "#app/components/shared/Balance/index.ts";
import type { UnspentOutput } from "#app/constants/records.ts";
import { Spinner, Table } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./ListUTXOsModal.module.css";
import { useListUtxo } from "./useListUtxo.ts";
import { useVisibleRows } from "./useVisibleRows.ts";

type Props = { show?: boolean; onCancelModal?: () => void };

/** The spendable coins of an account, each with its transaction output. */
export const ListUTXOsModal = ({ show = false, onCancelModal }: Props) => {
  // The hook needs show because it requests nothing while the dialog is hidden.
  const { account, setAccount, unspentOutputs, failure, isListing } = useListUtxo(show);
  return (
    <Modal show={show} className={styles.modal} onCancelModal={onCancelModal}>
      <div className={styles.modalHeader}>
        <ModalTitle className={styles.title}>
          <T id="listutxos.listUnspentUTXOs" m="List Unspent UTXOs" />
        </ModalTitle>
        <AccountsSelect account={account} onChange={setAccount} className={styles.accountSelect} />
        <CloseMark onClick={onCancelModal} />
      </div>
      <Outputs outputs={unspentOutputs ?? []} />
      {isListing && <Spinner className={styles.listing} />}
      {failure && (
        <p className={styles.failure} role="alert">
          {failure}
        </p>
      )}
    </Modal>
  );
};

/** The same height as in the rows' style. */
const ROW_HEIGHT = 45;

/**
 * The names must match the fields that rowOf returns. Its key has no header, since it only
 * identifies the row.
 */
const headers = {
  utxo: <T id="listutxo.header.utxo" m="UTXO" />,
  value: <T id="listutxo.header.value" m="Value" />,
};

const rowOf = ({ txHash, outpointIndex, amount }: UnspentOutput) => {
  // The hash alone is not unique, because one transaction can have several outputs. Output 1 of
  // "aa" becomes "aa:1", which serves as the row key, the shown text and the copied text.
  const outpoint = `${txHash}:${outpointIndex}`;
  return {
    key: outpoint,
    utxo: (
      <div className={styles.utxoValue}>
        <span>{outpoint}</span>
        <CopyToClipboardButton textToCopy={outpoint} className={styles.copyIcon} />
      </div>
    ),
    value: (
      <Balance amount={amount} classNameUnit={styles.balanceNameUnit} classNameSecondary={styles.balanceSecondary} />
    ),
  };
};

const Outputs = ({ outputs }: { outputs: readonly UnspentOutput[] }) => {
  // The virtualizer works from this element's scrolling, so the ref must stay on the wrapper that
  // scrolls.
  const scroller = useRef<HTMLDivElement>(null);
  // For 200 outputs and a slice from 20 to 50, above is 20 × 45 = 900 and below is 150 × 45 = 6750
  // pixels.
  const { first, end, above, below } = useVisibleRows({ count: outputs.length, rowHeight: ROW_HEIGHT, scroller });
  return (
    <div ref={scroller} className={styles.tableWrapper}>
      <div style={{ "--above": `${above}px`, "--below": `${below}px` } as CSSProperties}>
        <Table
          headers={headers}
          data={outputs.slice(first, end).map(rowOf)}
          rowKey={({ key }) => String(key)}
          wrapperClassName={styles.table}
          headClassName={styles.tableHeader}
          bodyClassName={styles.tableBody}
        />
      </div>
    </div>
  );
};
