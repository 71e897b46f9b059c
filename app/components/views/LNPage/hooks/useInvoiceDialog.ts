import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { useLNPage } from "./useLNPage.ts";
import { useSelected } from "./useSelected.ts";

/** The invoice in the open dialog. It closes once the invoice was cancelled, or cancelling failed. */
export const useInvoiceDialog = () => {
  const { invoices, cancelInvoice } = useLNPage();
  const [selectedInvoice, setSelectedInvoice] = useSelected(invoices, ({ addIndex }) => addIndex);
  const cancel = async (rHash: string) => {
    await cancelInvoice(rHash);
    // unless it shows another invoice by now
    setSelectedInvoice((shown) => (shown?.rHash === rHash ? undefined : shown));
  };
  return {
    selectedInvoice,
    setSelectedInvoice,
    cancelInvoiceAttempt: Boolean(useSelector(selectors.lnCancelInvoiceAttempt)),
    onCancelInvoice: () => selectedInvoice && runInBackground(cancel(selectedInvoice.rHash)),
  };
};
