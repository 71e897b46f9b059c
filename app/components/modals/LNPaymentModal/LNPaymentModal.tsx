/*
 * Presents one payment as a summary, followed by its request code and its error if it has them,
 * and an expandable table of details. The status is not read from a field here: paymentStatus
 * works it out from the whole entry. The table's rows come from getPaymentDetails.
 */
import { Balance } from "#app/components/shared/Balance/index.ts";
import { DetailsTable } from "#app/components/shared/DetailsTable/index.ts";
import { LabelledValues } from "#app/components/shared/LabelledValues/index.ts";
import { LNPaymentStatus } from "#app/components/shared/LNPaymentStatus/index.ts";
import { T } from "#app/i18n/T.tsx";
import { type PaymentListEntry, paymentStatus } from "#app/selectors/ln.ts";
import { LNModal } from "../LNModal/LNModal.tsx";
import { RequestCode } from "../LNModal/RequestCode.tsx";
import { getPaymentDetails } from "./getPaymentDetails.tsx";
import styles from "./LNPaymentModal.module.css";

type Props = {
  show?: boolean;
  onCancelModal?: () => void;
  /**
   * Takes seconds, the unit in which creationDate is passed to it.
   */
  tsDate: (seconds: number) => Date;
  payment: PaymentListEntry;
};

/** Details of a payment, with its routes or the reason why it failed. */
export const LNPaymentModal = ({ show, onCancelModal, tsDate, payment }: Props) => {
  // paymentRequest and paymentError are tested separately below, so a payment can show both, one
  // or neither. An empty string counts as absent and leaves no empty box.
  const { valueAtoms, creationDate, fee, paymentRequest, paymentError } = payment;
  // The code is marked usable whatever the status, so it keeps its copy button even for a failed
  // payment, whereas LNInvoiceModal ties this to the invoice's status.
  return (
    <LNModal show={show} onCancelModal={onCancelModal} title={<T id="ln.paymentModal.title" m="Lightning Payment" />}>
      <LabelledValues
        values={[
          {
            label: <T id="ln.paymentModal.sentAmount" m="Sent Amount" />,
            value: <Balance flat amount={valueAtoms} />,
          },
          {
            label: <T id="ln.paymentModal.status" m="Status" />,
            value: <LNPaymentStatus status={paymentStatus(payment)} />,
          },
          {
            label: <T id="ln.paymentModal.date" m="Date" />,
            value: (
              <T
                id="ln.paymentModal.creationDate"
                m="{creationDate, date, medium} {creationDate, time, short}"
                values={{ creationDate: tsDate(creationDate) }}
              />
            ),
          },
          { label: <T id="ln.paymentModal.fee" m="Fee" />, value: <Balance flat amount={fee} /> },
        ]}
      />
      {paymentRequest && (
        <RequestCode
          label={<T id="ln.paymentModal.requestCodeLabel" m="Lightning Payment Request Code" />}
          code={paymentRequest}
          isUsable
        />
      )}
      {paymentError && <div className={styles.error}>{paymentError}</div>}
      <DetailsTable
        expandable
        title={<T id="ln.paymentModal.details" m="Details" />}
        data={getPaymentDetails(payment)}
      />
    </LNModal>
  );
};
