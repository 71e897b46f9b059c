/*
 * Renders one payment as a list row, with its amount, hash, status and creation time. The status
 * is worked out by `paymentStatus` from the whole entry, the same function that the payment list
 * filters by, so a row's label agrees with the chosen filter. `tsDate` takes the creation time in
 * seconds.
 */
import { Balance, LNPaymentStatus } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { type PaymentListEntry, paymentStatus } from "#app/selectors/ln.ts";
import { ListRow } from "../ListRow/ListRow.tsx";

type Props = { payment: PaymentListEntry; tsDate: (seconds: number) => Date; onClick: () => void };

export const PaymentRow = ({ payment, tsDate, onClick }: Props) => (
  <ListRow
    picture="minus-small-icon"
    title={
      <T
        id="ln.sendTab.payment.value"
        m="Sent Payment {balance}"
        values={{ balance: <Balance key="balance" flat amount={payment.valueAtoms} /> }}
      />
    }
    id={payment.paymentHash}
    status={<LNPaymentStatus status={paymentStatus(payment)} />}
    date={
      <T
        id="ln.sendTab.invoice.creationDate"
        m="{creationDate, date, medium} {creationDate, time, short}"
        values={{ creationDate: tsDate(payment.creationDate) }}
      />
    }
    onClick={onClick}
  />
);
