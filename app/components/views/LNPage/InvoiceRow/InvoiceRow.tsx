/*
 * Turns one invoice into a generic list row: its amounts become the title, its payment hash the
 * id. Clicks are passed on to the parent, which decides what to open.
 */
import { Balance, LNInvoiceStatus } from "#app/components/shared/index.ts";
import type { LNInvoice } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import { ListRow } from "../ListRow/ListRow.tsx";
import styles from "./InvoiceRow.module.css";

/**
 * `tsDate` gets the creation date in seconds, not in the milliseconds of a JavaScript date.
 */
type Props = { invoice: LNInvoice; tsDate: (seconds: number) => Date; onClick: () => void };

/** Shows the paid amount beside the requested one if they differ. */
export const InvoiceRow = ({ invoice, tsDate, onClick }: Props) => {
  // Requested 100 and paid 0 or 100 shows one amount; paid 120 shows both. An invoice for 0 that
  // was paid 5 also shows both.
  const { value, amtPaidAtoms, rHashHex, status, creationDate } = invoice;
  return (
    <ListRow
      picture="ln-invoice-icon"
      title={
        <>
          <T
            id="ln.invoicesTab.invoice.value"
            m="Invoice for {balance}"
            values={{ balance: <Balance key="balance" flat amount={value} /> }}
          />
          {amtPaidAtoms !== 0 && amtPaidAtoms !== value && (
            <Balance flat amount={amtPaidAtoms} classNameWrapper={styles.received} />
          )}
        </>
      }
      id={rHashHex}
      status={<LNInvoiceStatus status={status} />}
      date={
        <T
          id="ln.invoicesTab.invoice.creationDate"
          m="{creationDate, date, medium} {creationDate, time, short}"
          values={{ creationDate: tsDate(creationDate) }}
        />
      }
      onClick={onClick}
    />
  );
};
