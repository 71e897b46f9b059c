/*
 * Shows the tab for receiving: a form that creates an invoice, above a list of invoices that can
 * be searched, sorted and filtered. The two halves share no local state; each takes its data and
 * callbacks from its own hook in `useReceiveTab.ts`. The components here only lay out fields and
 * pass events on, so the rules for amounts, memo length and filtering are found in the hooks.
 * Choosing a row stores the invoice as the selected one, which opens the dialog over the list.
 */
import { useIntl } from "react-intl";
import { CvUiButton, type FilterOption } from "#app/components/buttons/index.ts";
import { TavInput, TextInput } from "#app/components/inputs/index.ts";
import { LNInvoiceModal } from "#app/components/modals/index.ts";
import { MessageText, Subtitle } from "#app/components/shared/index.ts";
import {
  ASC,
  DESC,
  INVOICE_STATUS_CANCELED,
  INVOICE_STATUS_EXPIRED,
  INVOICE_STATUS_OPEN,
  INVOICE_STATUS_SETTLED,
} from "#app/constants/quelmont.ts";
import { withVisibleLetters } from "#app/helpers/strings.ts";
import { T } from "#app/i18n/T.tsx";
import type { ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import { LNTabHeader } from "../BalancesHeader/BalancesHeader.tsx";
import { FilterBar } from "../FilterBar/FilterBar.tsx";
import { Actions, Column, Panel } from "../Frame/Frame.tsx";
import { ALL } from "../hooks/filteredList.ts";
import { InvoiceRow } from "../InvoiceRow/InvoiceRow.tsx";
import { List } from "../List/List.tsx";
import { LIST_ROW_HEIGHT } from "../ListRow/ListRow.tsx";
import styles from "./ReceiveTab.module.css";
import { useInvoiceList, useNewInvoice } from "./useReceiveTab.ts";

export const ReceiveTabHeader = () => (
  <LNTabHeader>
    <T id="ln.description.receive" m="Generate a Lightning Invoice to receive TAV funds over the Lightning Network." />
  </LNTabHeader>
);

/**
 * The value of an option is the bare direction, and the list wraps it into a filter change. The
 * labels are elements, so they are translated when rendered and not when the options are made.
 */
const getSortTypes = (): FilterOption<ListDirection>[] => [
  { key: DESC, value: DESC, label: <T id="ln.invoice.sortby.newest" m="Newest" /> },
  { key: ASC, value: ASC, label: <T id="ln.invoice.sortby.oldest" m="Oldest" /> },
];

/**
 * Here the value of an option is already a partial filter, `{ type }`, so it can go to `change` as
 * it is. The key repeats the bare type, the form in which `filter.type` holds the selection. A
 * further status needs an option here to be selectable; until then its invoices appear under `ALL`
 * alone.
 */
const getInvoiceTypes = (): FilterOption<{ type: string }>[] => [
  { key: ALL, value: { type: ALL }, label: <T id="invoiceFilter.type.all" m="All" /> },
  {
    key: INVOICE_STATUS_OPEN,
    value: { type: INVOICE_STATUS_OPEN },
    label: <T id="invoiceFilter.type.open" m="Not Paid Yet" />,
  },
  {
    key: INVOICE_STATUS_SETTLED,
    value: { type: INVOICE_STATUS_SETTLED },
    label: <T id="invoiceFilter.type.settled" m="Received" />,
  },
  {
    key: INVOICE_STATUS_EXPIRED,
    value: { type: INVOICE_STATUS_EXPIRED },
    label: <T id="invoiceFilter.type.expired" m="Expired" />,
  },
  {
    key: INVOICE_STATUS_CANCELED,
    value: { type: INVOICE_STATUS_CANCELED },
    label: <T id="invoiceFilter.type.canceled" m="Canceled" />,
  },
];

/** Creates invoices, and lists them. */
export const ReceiveTab = () => (
  <Column>
    <NewInvoice />
    <InvoiceList />
  </Column>
);

/** The field has room for so many letters also in a narrow window. */
const SHORT_DESCRIPTION = 30;

/**
 * The fields are controlled by `useNewInvoice`: what they show is what the hook has accepted, so a
 * memo that it refuses does not appear. The button is blocked while an invoice is being created,
 * which prevents a second one from a double click, and while the form is invalid. Only an amount
 * above the receive capacity has its message here; an unreadable one just blocks the button
 * through `isFormValid`. A memo with more than 30 letters, counted after `withVisibleLetters`, is
 * repeated in full below the fields: 30 still fit, 31 show the text.
 */
const NewInvoice = () => {
  const { formatMessage } = useIntl();
  const form = useNewInvoice();
  return (
    <>
      <Subtitle title={<T id="ln.receiveTab.receiveHeader" m="Receive" />} />
      <Panel>
        <div className={styles.invoiceForm}>
          <TavInput
            id="valueInput"
            newBiggerFontStyle
            label={<T id="ln.receiveTab.requestedAmountLabel" m="Requested Amount" />}
            placeholder={formatMessage({
              id: "ln.receiveTab.requestedAmountPlaceholder",
              defaultMessage: "0.00000000",
            })}
            amount={form.atomValue}
            showErrors
            invalid={form.isTooMuch}
            invalidMessage={<T id="ln.receiveTab.capacityError" m="Cannot request more than total Receive capacity" />}
            onChangeAmount={form.onValueChanged}
          />
          <TextInput
            id="descInput"
            newBiggerFontStyle
            className={styles.descInput}
            label={<T id="ln.receiveTab.descriptionLabel" m="Description" />}
            placeholder={formatMessage({
              id: "ln.receiveTab.descriptionPlaceholder",
              defaultMessage: "Message for Recepient",
            })}
            value={form.memo}
            onChange={({ target }) => form.onMemoChanged(target.value)}
          />
        </div>
        {withVisibleLetters(form.memo).length > SHORT_DESCRIPTION && <MessageText>{form.memo}</MessageText>}
        <Actions>
          <CvUiButton
            disabled={form.addInvoiceAttempt || !form.isFormValid}
            loading={form.addInvoiceAttempt}
            onClick={form.onAddInvoice}
          >
            <T id="ln.receiveTab.createInvoice" m="Create Invoice" />
          </CvUiButton>
        </Actions>
      </Panel>
    </>
  );
};

/**
 * The list gets its invoices already filtered and sorted from `useInvoiceList`. The dialog exists
 * only while an invoice is selected, so closing it means clearing the selection, and each opening
 * mounts it anew.
 */
const InvoiceList = () => {
  const { formatMessage } = useIntl();
  const list = useInvoiceList();
  const { invoices, filter, tsDate, selectedInvoice, setSelectedInvoice, change } = list;
  return (
    <>
      <FilterBar
        title={<T id="ln.receiveTab.lightingInvoices" m="Lightning Invoices" />}
        id="filterByHashInput"
        placeholder={formatMessage({
          id: "ln.receiveTab.filterByHashPlaceholder",
          defaultMessage: "Filter by Payment Hash",
        })}
        searchText={list.searchText}
        onChangeSearchText={list.onChangeSearchText}
        sort={{
          options: getSortTypes(),
          selected: filter.listDirection,
          tooltip: <T id="ln.receiveTab.sortby.tooltip" m="Sort By" />,
          // A sort option holds a bare direction and must be wrapped, while a type option is
          // already an object that `change` accepts.
          onChange: (listDirection) => change({ listDirection }),
        }}
        types={{
          options: getInvoiceTypes(),
          selected: filter.type,
          tooltip: <T id="ln.receiveTab.invoiceTypes.tooltip" m="Invoice Type" />,
          onChange: change,
        }}
      />
      <List
        items={invoices}
        keyOf={({ addIndex }) => String(addIndex)}
        rowHeight={LIST_ROW_HEIGHT}
        row={(invoice) => <InvoiceRow invoice={invoice} tsDate={tsDate} onClick={() => setSelectedInvoice(invoice)} />}
        emptyText={<T id="ln.receiveTab.emptyInvoiceList" m="No invoices found" />}
      />
      {selectedInvoice && (
        <LNInvoiceModal
          show
          invoice={selectedInvoice}
          tsDate={tsDate}
          cancelInvoiceAttempt={list.cancelInvoiceAttempt}
          onCancelModal={() => setSelectedInvoice(undefined)}
          onCancelInvoice={list.onCancelInvoice}
        />
      )}
    </>
  );
};
