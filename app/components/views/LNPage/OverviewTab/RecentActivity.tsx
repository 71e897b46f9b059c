/*
 * Lists invoices, payments and channel transactions together, in the order in which they arrive,
 * and opens a matching dialog on a click. Each kind has its own selection state: a row sets it,
 * the dialog appears while it is set, and closing clears it. The rows themselves know nothing
 * about the dialogs.
 */
import { useState } from "react";
import { NothingFound } from "#app/components/indicators/index.ts";
import { LNInvoiceModal, LNPaymentModal } from "#app/components/modals/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { PaymentListEntry } from "#app/selectors/ln.ts";
import { ChannelModal } from "../Channel/ChannelModal.tsx";
import { useInvoiceDialog } from "../hooks/useInvoiceDialog.ts";
import { useSelected } from "../hooks/useSelected.ts";
import { InvoiceRow } from "../InvoiceRow/InvoiceRow.tsx";
import { PaymentRow } from "../PaymentRow/PaymentRow.tsx";
import { RecentChannelRow } from "./RecentChannelRow.tsx";
import type { useOverviewTab } from "./useOverviewTab.ts";

/**
 * Taken from the hook's result, so the types can't drift apart. The parent may pass more than
 * these fields.
 */
type Props = Pick<ReturnType<typeof useOverviewTab>, "recentActivity" | "allChannels" | "tsDate">;

/** Recent activity, with a dialog for each item. */
export const RecentActivity = ({ recentActivity, allChannels, tsDate }: Props) => {
  // The selection comes with the state and handler for cancelling, so the dialog can show an
  // attempt that is under way.
  const { selectedInvoice, setSelectedInvoice, cancelInvoiceAttempt, onCancelInvoice } = useInvoiceDialog();
  // Holds the clicked entry itself; invoices and channels are selected through hooks instead.
  const [selectedPayment, setSelectedPayment] = useState<PaymentListEntry>();
  // Channels are identified by `channelPoint`, which the hook needs to match a selection with the
  // list.
  const [selectedChannel, setSelectedChannel] = useSelected(allChannels, ({ channelPoint }) => channelPoint);
  // Shared by both ways out of the channel dialog, dismissing it and closing the channel, so
  // neither leaves it open.
  const closeChannelDialog = () => setSelectedChannel(undefined);
  return (
    <>
      <Subtitle title={<T id="ln.overviewTab.recentActivity" m="Recent Activity" />} />
      <div>
        {recentActivity.map((activity) => {
          // `type` decides which fields an activity has, so each branch can read only its own. The
          // keys are hashes of different kinds, but share one list and have to be unique across
          // it.
          switch (activity.type) {
            case "invoice":
              return (
                <InvoiceRow
                  key={activity.invoice.rHashHex}
                  invoice={activity.invoice}
                  tsDate={tsDate}
                  onClick={() => setSelectedInvoice(activity.invoice)}
                />
              );
            case "payment":
              return (
                <PaymentRow
                  key={activity.payment.paymentHash}
                  payment={activity.payment}
                  tsDate={tsDate}
                  onClick={() => setSelectedPayment(activity.payment)}
                />
              );
            // Everything else is a channel transaction. The key is the transaction's hash rather
            // than the channel's, since one channel can appear with several transactions, such as
            // its opening and its closing.
            default:
              return (
                <RecentChannelRow
                  key={activity.tx.txHash}
                  activity={activity}
                  tsDate={tsDate}
                  onClick={() => setSelectedChannel(activity.channel)}
                />
              );
          }
        })}
        {recentActivity.length === 0 && (
          <NothingFound>
            <T id="ln.overviewTab.emptyInvoiceList" m="No activities yet" />
          </NothingFound>
        )}
      </div>
      {selectedInvoice && (
        <LNInvoiceModal
          show
          invoice={selectedInvoice}
          tsDate={tsDate}
          cancelInvoiceAttempt={cancelInvoiceAttempt}
          onCancelModal={() => setSelectedInvoice(undefined)}
          onCancelInvoice={onCancelInvoice}
        />
      )}
      {selectedPayment && (
        <LNPaymentModal
          show
          payment={selectedPayment}
          tsDate={tsDate}
          onCancelModal={() => setSelectedPayment(undefined)}
        />
      )}
      {selectedChannel && (
        <ChannelModal channel={selectedChannel} onCancelModal={closeChannelDialog} onClose={closeChannelDialog} />
      )}
    </>
  );
};
