/*
 * Lists the block that contains a transaction, and its raw form. A pending transaction has no
 * block yet, so the block rows are left out and the raw transaction is the only row.
 */
import { CopyToClipboardButton } from "#app/components/buttons/index.ts";
import { ExternalLink } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { DetailRow } from "./DetailRow.tsx";
import styles from "./TransactionContent.module.css";

export const Properties = ({ transaction }: { transaction: NormalizedWalletTransaction }) => {
  // A mined transaction can lack a known height, for example -1 if it was looked up by its hash.
  // The block link is then still drawn, but the height row is not. The same raw string is shown
  // and copied, so the clipboard gets exactly what is on screen.
  const { isPending, blockHash, txBlockUrl, height, rawTx } = transaction;
  return (
    <section className={styles.details}>
      <h2 className={styles.title}>
        <T id="txDetails.properties" m="Properties" />
      </h2>
      <dl>
        {!isPending && (
          <>
            <DetailRow label={<T id="txDetails.blockLabel" m="Block" />}>
              <ExternalLink href={txBlockUrl}>{blockHash}</ExternalLink>
            </DetailRow>
            {height > 0 && <DetailRow label={<T id="txDetails.blockHeightLabel" m="Height" />}>{height}</DetailRow>}
          </>
        )}
        <DetailRow
          label={<T id="txDetails.rawTransactionLabel" m="Raw Transaction" />}
          className={styles.rowTransaction}
        >
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
          <div className={styles.valueRawTx} tabIndex={0}>
            {rawTx}
          </div>
          <CopyToClipboardButton textToCopy={rawTx} className={styles.receiveContentNestCopyToClipboardIcon} />
        </DetailRow>
      </dl>
    </section>
  );
};
