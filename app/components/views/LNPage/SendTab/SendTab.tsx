/*
 * Shows the tab for sending: a field for a payment request with its decoded content, above a list
 * of payments that can be searched, sorted and filtered. A text typed or pasted goes to
 * `usePayment`, which decodes it; the answer comes back as either an error or a decoded request,
 * and that decides which parts appear. The send button exists only while the request can be paid.
 * The list works on its own from `usePaymentList` and opens a dialog for the selected payment.
 */
import { useIntl } from "react-intl";
import { CvUiButton, type FilterOption } from "#app/components/buttons/index.ts";
import { PasteOrClear, TextInput } from "#app/components/inputs/index.ts";
import { LNPaymentModal } from "#app/components/modals/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import {
  ASC,
  DESC,
  PAYMENT_STATUS_CONFIRMED,
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
} from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import type { ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import { LNTabHeader } from "../BalancesHeader/BalancesHeader.tsx";
import { FilterBar } from "../FilterBar/FilterBar.tsx";
import { Actions, Column, Panel } from "../Frame/Frame.tsx";
import { ALL } from "../hooks/filteredList.ts";
import { List } from "../List/List.tsx";
import { LIST_ROW_HEIGHT } from "../ListRow/ListRow.tsx";
import { PaymentRow } from "../PaymentRow/PaymentRow.tsx";
import { DecodedPayRequest } from "./DecodedPayRequest/DecodedPayRequest.tsx";
import styles from "./SendTab.module.css";
import { usePayment, usePaymentList } from "./useSendTab.ts";

export const SendTabHeader = () => (
  <LNTabHeader>
    <T id="ln.description.send" m="Paste the Payment Request Code to Send funds over Lightning Network." />
  </LNTabHeader>
);

/**
 * The bare direction is the value, and the list wraps it into a filter change.
 */
const getSortTypes = (): FilterOption<ListDirection>[] => [
  { key: DESC, value: DESC, label: <T id="ln.payments.sortby.newest" m="Newest" /> },
  { key: ASC, value: ASC, label: <T id="ln.payments.sortby.oldest" m="Oldest" /> },
];

/**
 * The values are partial filters that go to `change` unwrapped. The types are the statuses that
 * `paymentStatus` gives, with `ALL` for no restriction.
 */
const getPaymentTypes = (): FilterOption<{ type: string }>[] => [
  { key: ALL, value: { type: ALL }, label: <T id="paymentFilter.type.all" m="All" /> },
  {
    key: PAYMENT_STATUS_CONFIRMED,
    value: { type: PAYMENT_STATUS_CONFIRMED },
    label: <T id="paymentFilter.type.confirmed" m="Confirmed" />,
  },
  {
    key: PAYMENT_STATUS_FAILED,
    value: { type: PAYMENT_STATUS_FAILED },
    label: <T id="paymentFilter.type.failed" m="Failed" />,
  },
  {
    key: PAYMENT_STATUS_PENDING,
    value: { type: PAYMENT_STATUS_PENDING },
    label: <T id="paymentFilter.type.pending" m="Pending" />,
  },
];

/** Pays payment requests, and lists all payments. */
export const SendTab = () => (
  <Column>
    <SendPayment />
    <PaymentList />
  </Column>
);

/**
 * The form has no state of its own. After a click on the button, `usePayment` empties the field at
 * once, which also removes the decoded content and the button, so the same request cannot be sent
 * twice by a double click. The content is keyed by the request, so a new text mounts it afresh and
 * nothing typed into the old amount field carries over.
 */
const SendPayment = () => {
  const { formatMessage } = useIntl();
  const payment = usePayment();
  // More than one of these can hold at once, and the message follows a fixed order: a decoding
  // error first, then a payment under way, then expiry. An expired request whose payment is still
  // pending therefore reads as under way.
  const { payRequest, decodedPayRequest, decodingError, expired, isUnderWay } = payment;
  // While a new text is being decoded, `decodedPayRequest` is undefined, so neither the success
  // message nor the button can refer to the previous request.
  const canBePaid = decodedPayRequest !== undefined && !expired && !isUnderWay;
  return (
    <>
      <Subtitle title={<T id="ln.paymentsTab.send" m="Send" />} />
      <Panel>
        <TextInput
          id="paymentRequestId"
          newBiggerFontStyle
          className={styles.addressInput}
          label={<T id="ln.paymentsTab.payReq" m="Lightning Payment Request Code" />}
          placeholder={formatMessage({
            id: "ln.paymentsTab.payReqPlaceholder",
            defaultMessage: "Request Code from an invoice",
          })}
          value={payRequest}
          showErrors
          invalid={Boolean(decodingError) || expired || isUnderWay}
          invalidMessage={
            decodingError ||
            (isUnderWay ? (
              <T id="ln.paymentsTab.underWayErrorMsg" m="This payment is already under way" />
            ) : (
              <T id="ln.paymentsTab.expiredErrorMsg" m="Invoice expired" />
            ))
          }
          showSuccess={canBePaid}
          successMessage={<T id="ln.paymentsTab.payReqDecodeSuccessMsg" m="Valid Lightning Request" />}
          onChange={({ target }) => payment.onPayRequestChanged(target.value)}
        >
          <PasteOrClear value={payRequest} onChange={payment.onPayRequestChanged} />
        </TextInput>
        {decodedPayRequest && (
          <DecodedPayRequest
            key={payRequest}
            decoded={decodedPayRequest}
            expired={expired}
            sendValue={payment.sendValueAtom}
            onSendValueChanged={payment.onSendValueChanged}
          />
        )}
        {canBePaid && (
          <Actions>
            <CvUiButton onClick={payment.onSendPayment}>
              <T id="ln.paymentsTab.sendBtn" m="Send" />
            </CvUiButton>
          </Actions>
        )}
      </Panel>
    </>
  );
};

/**
 * Rows are keyed by payment hash, the same value by which `usePaymentList` tracks the selection.
 * The dialog is mounted only while a payment is selected, and cancelling it clears the selection.
 */
const PaymentList = () => {
  const { formatMessage } = useIntl();
  // What is left in `search` is spread into `FilterBar` as props. A new field in the hook's result
  // must be taken out here, unless the bar is meant to get it.
  const { payments, filter, tsDate, selectedPayment, setSelectedPayment, change, ...search } = usePaymentList();
  return (
    <>
      <FilterBar
        title={<T id="ln.paymentsTab.lightingPayments" m="Lightning Payments" />}
        id="filterByHashInput"
        placeholder={formatMessage({
          id: "ln.paymentsTab.filterByHashPlaceholder",
          defaultMessage: "Filter by Payment Hash",
        })}
        {...search}
        sort={{
          options: getSortTypes(),
          selected: filter.listDirection,
          tooltip: <T id="ln.paymentsTab.sortby.tooltip" m="Sort By" />,
          // The direction is wrapped, since `change` expects a part of the filter.
          onChange: (listDirection) => change({ listDirection }),
        }}
        types={{
          options: getPaymentTypes(),
          selected: filter.type,
          tooltip: <T id="ln.paymentsTab.paymentTypes.tooltip" m="Payment Type" />,
          onChange: change,
        }}
      />
      <List
        items={payments}
        keyOf={({ paymentHash }) => paymentHash}
        rowHeight={LIST_ROW_HEIGHT}
        row={(payment) => <PaymentRow payment={payment} tsDate={tsDate} onClick={() => setSelectedPayment(payment)} />}
        emptyText={<T id="ln.paymentsTab.emptyPaymentList" m="No payment found" />}
      />
      {selectedPayment && (
        <LNPaymentModal
          show
          payment={selectedPayment}
          tsDate={tsDate}
          onCancelModal={() => setSelectedPayment(undefined)}
        />
      )}
    </>
  );
};
