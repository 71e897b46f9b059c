/*
 * Turns one entry of the Lightning payment list into the rows of a details table.
 * getPaymentDetails builds the payment's own rows and appends a nested row per HTLC attempt
 * through attemptRow, which in turn nests a row per hop of the attempt's route through hopRow. The
 * rows depend only on the payment passed in.
 */
import { Balance } from "#app/components/shared/Balance/index.ts";
import type { DetailsRow } from "#app/components/shared/DetailsTable/index.ts";
import type { LNPayment } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import type { PaymentListEntry } from "#app/selectors/ln.ts";

type Attempt = LNPayment["htlcsList"][number];
type Hop = NonNullable<Attempt["route"]>["hopsList"][number];

/**
 * The index comes straight from map, so the first hop is labelled "Hop 0".
 */
const hopRow = ({ fee, pubKey }: Hop, index: number): DetailsRow => ({
  label: (
    <>
      <T id="ln.paymentModal.routeHop" m="Hop" /> {index}
    </>
  ),
  value: [
    { label: <T id="ln.paymentModal.htlc.hop.fee" m="Fee" />, value: <Balance flat amount={fee} /> },
    { label: <T id="ln.paymentModal.htlc.hop.pubkey" m="PubKey" />, value: pubKey, copyable: true, truncate: 20 },
  ],
});

/**
 * An attempt may have no route. Balance then gets undefined for both totals, and no hop rows
 * follow them.
 */
const attemptRow = ({ status, route }: Attempt, index: number): DetailsRow => ({
  label: (
    <>
      <T id="ln.paymentModal.htlc" m="HTLC" /> {index}
    </>
  ),
  value: [
    { label: <T id="ln.paymentModal.htlc.status" m="Status" />, value: status },
    {
      label: <T id="ln.paymentModal.htlc.totalAmt" m="Total Amount" />,
      value: <Balance flat amount={route?.totalAmt} />,
    },
    {
      label: <T id="ln.paymentModal.htlc.totalFees" m="Total Fees" />,
      value: <Balance flat amount={route?.totalFees} />,
    },
    ...(route?.hopsList ?? []).map(hopRow),
  ],
});

export const getPaymentDetails = (payment: PaymentListEntry): DetailsRow[] => {
  // An entry without htlcsList yields just the payment's own rows.
  const { paymentHash, description, destination, htlcsList = [] } = payment;
  return [
    { label: <T id="ln.paymentModal.hash" m="Hash" />, value: paymentHash, copyable: true, truncate: 40 },
    ...(description ? [{ label: <T id="ln.paymentModal.desc" m="Description" />, value: description }] : []),
    ...(destination
      ? [{ label: <T id="ln.paymentModal.destination" m="Destination" />, value: destination, truncate: 40 }]
      : []),
    ...htlcsList.map(attemptRow),
  ];
};
