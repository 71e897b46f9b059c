/*
 * Presents one invoice as a summary, a payment request code and an expandable table of details.
 * The status decides three things: whether the last summary row is about settling or expiring,
 * whether the cancel button is enabled, and whether the code can be copied. The invoice's times
 * are in seconds; tsDate converts those shown as dates, while end converts the relative expiry
 * itself.
 */
import { CvUiButton } from "#app/components/buttons/CvUiButton/CvUiButton.tsx";
import { Balance } from "#app/components/shared/Balance/index.ts";
import { DetailsTable } from "#app/components/shared/DetailsTable/index.ts";
import { FormattedRelative } from "#app/components/shared/FormattedRelative/index.ts";
import { LabelledValues } from "#app/components/shared/LabelledValues/index.ts";
import { LNInvoiceStatus } from "#app/components/shared/LNInvoiceStatus/index.ts";
import type { LNInvoice } from "#app/constants/lightning.ts";
import {
  INVOICE_STATUS_CANCELED,
  INVOICE_STATUS_EXPIRED,
  INVOICE_STATUS_OPEN,
  INVOICE_STATUS_SETTLED,
} from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { LNModal } from "../LNModal/LNModal.tsx";
import { RequestCode } from "../LNModal/RequestCode.tsx";
import { getInvoiceDetails } from "./getInvoiceDetails.tsx";
import styles from "./LNInvoiceModal.module.css";

type Props = {
  show?: boolean;
  onCancelModal?: () => void;
  /**
   * Also handed to getInvoiceDetails, so the dates in the summary and in the details are converted
   * the same way.
   */
  tsDate: (seconds: number) => Date;
  /** An invoice is being cancelled. */
  cancelInvoiceAttempt: boolean;
  invoice: LNInvoice;
  onCancelInvoice: () => void;
};

/** When it was paid, or when it expires. */
const end = ({ status, settleDate, creationDate, expiry }: LNInvoice, tsDate: Props["tsDate"]) => {
  // settleDate is read only for a settled invoice. Every other status, including a cancelled one,
  // falls through to the expiry row.
  if (status === INVOICE_STATUS_SETTLED) {
    return {
      label: <T id="ln.invoiceModal.settleDateLabel" m="Settle Date" />,
      value: (
        <T
          id="ln.invoicesModal.settleDate"
          m="{settleDate, date, medium} {settleDate, time, short}"
          values={{ settleDate: tsDate(settleDate) }}
        />
      ),
    };
  }
  // expiry is a duration in seconds, not a point in time. An invoice created at 1000 with an
  // expiry of 3600 ends at 4600.
  const expires = creationDate + expiry;
  // Date.now counts milliseconds, so it is divided by 1000 for the comparison, and an end of 4600
  // becomes 4600000 for the Date. The wording follows the clock at the time of rendering and not
  // the status, so the two can differ for a while.
  return {
    label: <T id="ln.invoiceModal.expirationTime" m="Expiration Time" />,
    value: (
      <>
        {expires < Date.now() / 1000 ? (
          <T id="ln.invoicesModal.expired" m="Expired " />
        ) : (
          <T id="ln.invoicesModal.expires" m="Expires " />
        )}
        <FormattedRelative value={new Date(expires * 1000)} />
      </>
    ),
  };
};

/** Details of an invoice, with the payment request for its payer. An open one can be cancelled. */
export const LNInvoiceModal = (props: Props) => {
  const { show, onCancelModal, tsDate, cancelInvoiceAttempt, invoice, onCancelInvoice } = props;
  const { status, value, creationDate, paymentRequest } = invoice;
  // Cancelling is possible only for an open invoice and while no other cancellation runs, which
  // keeps a second click from starting another. The code loses its copy button when the invoice is
  // cancelled or expired, but a settled one keeps it.
  return (
    <LNModal
      show={show}
      onCancelModal={onCancelModal}
      title={<T id="ln.invoiceModal.title" m="Lightning Payment Request" />}
    >
      <div className={styles.summary}>
        <LabelledValues
          values={[
            {
              label: <T id="ln.invoiceModal.requestedAmount" m="Requested Amount" />,
              value: <Balance flat amount={value} />,
            },
            { label: <T id="ln.invoiceModal.status" m="Status" />, value: <LNInvoiceStatus status={status} /> },
            {
              label: <T id="ln.invoiceModal.date" m="Date" />,
              value: (
                <T
                  id="ln.invoicesModal.creationDate"
                  m="{creationDate, date, medium} {creationDate, time, short}"
                  values={{ creationDate: tsDate(creationDate) }}
                />
              ),
            },
            end(invoice, tsDate),
          ]}
        />
        <div className={styles.cancelInvoiceWrapper}>
          <CvUiButton
            kind="secondary"
            disabled={cancelInvoiceAttempt || status !== INVOICE_STATUS_OPEN}
            onClick={onCancelInvoice}
          >
            <T id="ln.invoicesModal.cancelInvoice" m="Cancel Invoice" />
          </CvUiButton>
        </div>
      </div>
      <RequestCode
        label={<T id="ln.invoicesModal.requestCodeLabel" m="Lightning Payment Request Code (Send this to Payer)" />}
        code={paymentRequest}
        isUsable={status !== INVOICE_STATUS_CANCELED && status !== INVOICE_STATUS_EXPIRED}
      />
      <DetailsTable
        expandable
        title={<T id="ln.invoicesModal.details" m="Details" />}
        data={getInvoiceDetails(invoice, tsDate)}
      />
    </LNModal>
  );
};
