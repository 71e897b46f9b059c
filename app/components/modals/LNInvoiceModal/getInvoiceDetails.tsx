/*
 * Builds the rows for the invoice's details table: the hash, the description, and one group for
 * each entry of htlcsList. The value of a group is itself a list of rows, made by heldPaymentRows,
 * so the data is nested one level deep. With an empty htlcsList only the first two rows remain.
 */
import type { DetailsRow } from "#app/components/shared/DetailsTable/index.ts";
import type { LNInvoice } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";

type ToDate = (seconds: number) => Date;

/**
 * The two times are in seconds and go through tsDate, while the heights are shown as plain
 * numbers.
 */
const heldPaymentRows = (payment: LNInvoice["htlcsList"][number], tsDate: ToDate): DetailsRow[] => [
  { label: <T id="ln.invoicesModal.htlc.state" m="State" />, value: payment.state },
  { label: <T id="ln.invoicesModal.htlc.chanId" m="Channel id" />, value: payment.chanId },
  { label: <T id="ln.invoicesModal.htlc.acceptHeight" m="Accept Height" />, value: payment.acceptHeight },
  {
    label: <T id="ln.invoicesModal.htlc.acceptTimeLabel" m="Accept Time" />,
    value: (
      <T
        id="ln.invoicesModal.htlc.acceptTime"
        m="{acceptTime, date, medium} {acceptTime, time, short}"
        values={{ acceptTime: tsDate(payment.acceptTime) }}
      />
    ),
  },
  { label: <T id="ln.invoicesModal.htlc.expiryHeight" m="Expiry Height" />, value: payment.expiryHeight },
  {
    label: <T id="ln.invoicesModal.htlc.resolveTimeLabel" m="Resolve Time" />,
    value: (
      <T
        id="ln.invoicesModal.htlc.resolveTime"
        m="{resolveTime, date, medium} {resolveTime, time, short}"
        values={{ resolveTime: tsDate(payment.resolveTime) }}
      />
    ),
  },
];

/**
 * Groups are labelled with their position, counted from 0, so two payments end in 0 and 1.
 */
export const getInvoiceDetails = ({ rHashHex, memo, htlcsList }: LNInvoice, tsDate: ToDate): DetailsRow[] => [
  { label: <T id="ln.invoicesModal.hash" m="Hash" />, value: rHashHex, copyable: true, truncate: 40 },
  { label: <T id="ln.invoicesModal.desc" m="Description" />, value: memo },
  ...htlcsList.map((payment, index) => ({
    label: (
      <>
        <T id="ln.invoicesModal.htlc" m="HTLC" /> {index}
      </>
    ),
    value: heldPaymentRows(payment, tsDate),
  })),
];
