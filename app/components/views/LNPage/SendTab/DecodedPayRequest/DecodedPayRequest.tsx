/*
 * Shows what a decoded payment request asks for: amount, destination, expiry, description and
 * hash, with technical details in a table that can be expanded. It keeps no state of its own; the
 * decoded request, the expiry flag and the typed amount come from the caller, and a typed amount
 * goes back through `onSendValueChanged`. The amount can be edited only if the request names none.
 */
import { CopyToClipboardButton } from "#app/components/buttons/index.ts";
import { type AmountReport, TavInput } from "#app/components/inputs/index.ts";
import {
  Balance,
  type DetailsRow,
  DetailsTable,
  FormattedRelative,
  LabelledValues,
  TruncatedText,
} from "#app/components/shared/index.ts";
import type { LNPaymentRequest } from "#app/constants/lightning.ts";
import { base64ToHex } from "#app/helpers/byteActions.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./DecodedPayRequest.module.css";

type Props = {
  decoded: LNPaymentRequest;
  /**
   * Decided by the caller and not from the time computed here. It chooses only the wording,
   * "Expired" or "Expires", around the same relative time.
   */
  expired: boolean;
  /** The typed amount in atoms, for a payment request without one. */
  sendValue: number | null;
  /**
   * Called only for a request without an amount, as the field is not rendered otherwise.
   */
  onSendValueChanged: (report: AmountReport) => void;
};

/**
 * The destination is shortened to this length for display only; the tooltip is enabled and the
 * copy button gets the full key.
 */
const KEY_LENGTH = 10;

/** The latest time that a `Date` can hold. A payment request can name a later one. */
const LATEST_MS = 8.64e15;

/**
 * `paymentAddr` arrives as base64 and is shown as hex. An empty fallback address gets a
 * placeholder text, so that the row does not look broken.
 */
const getDecodedPayRequestDetails = ({ cltvExpiry, fallbackAddr, paymentAddr }: LNPaymentRequest): DetailsRow[] => [
  { label: <T id="ln.decodedPayRequestDetails.cltvExpiry" m="CLTV Expiry" />, value: cltvExpiry },
  {
    label: <T id="ln.decodedPayRequestDetails.fallbackAddr" m="Fallback Address" />,
    value: fallbackAddr || <T id="ln.decodedPayRequestDetails.emptyFallbackAddr" m="(empty fallback address)" />,
  },
  {
    label: <T id="ln.decodedPayRequestDetails.paymentAddr" m="Payment Address" />,
    value: base64ToHex(paymentAddr),
    truncate: 40,
  },
];

/** The content of a payment request, before it is paid. */
export const DecodedPayRequest = ({ decoded, expired, sendValue, onSendValueChanged }: Props) => {
  // An amount of 0 counts as none, and the input takes the place of the balance. Its id must stay
  // equal to the `htmlFor` of the label above it, or a click on the label no longer reaches the
  // field.
  const { numAtoms, destination, timestamp, expiry, description, paymentHash } = decoded;
  // Both numbers are in seconds: 1700000000 plus an expiry of 3600 gives 1700003600000 ms. Without
  // the cap, a huge expiry would make an invalid `Date`, which cannot be formatted.
  const relTime = <FormattedRelative key="time" value={new Date(Math.min((timestamp + expiry) * 1000, LATEST_MS))} />;
  return (
    <>
      <LabelledValues
        values={[
          {
            label: (
              <label htmlFor="sendValueInput">
                <T id="ln.paymentsTab.amountLabel" m="Amount" />
              </label>
            ),
            value: numAtoms ? (
              <Balance amount={numAtoms} classNameWrapper={styles.amount} />
            ) : (
              <TavInput
                id="sendValueInput"
                className={styles.amountInput}
                amount={sendValue}
                onChangeAmount={onSendValueChanged}
              />
            ),
          },
          {
            label: <T id="ln.paymentsTab.destLabel" m="Destination" />,
            value: (
              <span className={styles.copyable}>
                <TruncatedText text={destination} max={KEY_LENGTH} showTooltip />
                <CopyToClipboardButton textToCopy={destination} />
              </span>
            ),
          },
          {
            label: <T id="ln.paymentsTab.expiryLabel" m="Expiration Time" />,
            value: expired ? (
              <T id="ln.paymentsTab.expired" m="Expired {relTime}" values={{ relTime }} />
            ) : (
              <T id="ln.paymentsTab.expires" m="Expires {relTime}" values={{ relTime }} />
            ),
          },
        ]}
      />
      <LabelledValues
        values={[
          {
            label: <T id="ln.paymentsTab.descLabel" m="Description" />,
            value: description || <T id="ln.paymentsTab.emptyDescr" m="(empty description)" />,
          },
        ]}
      />
      <LabelledValues
        values={[
          {
            label: <T id="ln.paymentsTab.paymentHashLabel" m="Payment Hash" />,
            value: (
              <span className={styles.copyable}>
                <span className={styles.paymentHash}>{paymentHash}</span>
                <CopyToClipboardButton textToCopy={paymentHash} />
              </span>
            ),
          },
        ]}
      />
      <DetailsTable
        expandable
        title={<T id="ln.paymentsTab.decodedPayreq.details" m="Details" />}
        data={getDecodedPayRequestDetails(decoded)}
      />
    </>
  );
};
