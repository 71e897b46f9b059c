/*
 * Maps an invoice's status to a coloured tag. Settled, expired and canceled have their own cases.
 * Every other string, including one that this switch doesn't know, takes the default and shows as
 * Not Paid Yet, like an open invoice.
 */
import { INVOICE_STATUS_CANCELED, INVOICE_STATUS_EXPIRED, INVOICE_STATUS_SETTLED } from "#app/constants/quelmont.ts";
import { StatusTag } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";

export const LNInvoiceStatus = ({ status }: { status: string }) => {
  switch (status) {
    case INVOICE_STATUS_SETTLED:
      return <StatusTag type="greenCheck" text={<T id="ln.LNInvoiceStatus.received" m="Received" />} />;
    case INVOICE_STATUS_EXPIRED:
      return <StatusTag type="grayNegative" text={<T id="ln.LNInvoiceStatus.expired" m="Expired" />} />;
    case INVOICE_STATUS_CANCELED:
      return <StatusTag type="orangeNegativeCircled" text={<T id="ln.LNInvoiceStatus.canceled" m="Canceled" />} />;
    default:
      return <StatusTag type="bluePending" text={<T id="ln.LNInvoiceStatus.notPaidYet" m="Not Paid Yet" />} />;
  }
};
