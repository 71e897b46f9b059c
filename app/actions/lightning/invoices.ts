/** The node's invoices. New and changed ones arrive through the daemon's stream. */
import { ln } from "#app/bridge.ts";
import type { LNAddedInvoice, LNInvoice } from "#app/constants/lightning.ts";
import { INVOICE_STATUS_OPEN } from "#app/constants/quelmont.ts";
import type { LnListFilter } from "#app/reducers/ln.ts";
import { type Command, runRequest, type Step } from "#app/store/index.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { LISTS_DELAY, updateChannelList } from "./channels.ts";
import { updateLNChannelBalances } from "./nodeBalances.ts";
import { requireClient } from "./nodeClients.ts";

/** The amount is in atoms; with 0, the payer chooses. */
export const addInvoice =
  (memo: string, value: number): Command<LNAddedInvoice> =>
  async (dispatch, getState) => {
    const client = requireClient(getState(), "client", "not connected to a ln wallet");
    dispatch({ type: "LNWALLET_ADDINVOICE_ATTEMPT", memo, value });
    try {
      const paymentRequest = await ln.addInvoice(client, memo, value);
      dispatch({ type: "LNWALLET_ADDINVOICE_SUCCESS", paymentRequest });
      return paymentRequest;
    } catch (error) {
      dispatch({ type: "LNWALLET_ADDINVOICE_FAILED", error });
      throw error;
    }
  };

/**
 * Cancels the invoice with this payment hash (the invoice's `rHash`). Resolves also after a failure, which is shown as
 * a notice.
 */
export const cancelInvoice =
  (paymentHash: string): Command =>
  async (dispatch, getState) => {
    const { inClient } = getState().ln;
    if (!inClient) return;
    const canceling = runRequest(dispatch, "LNWALLET_CANCELINVOICE", async () => {
      await ln.cancelInvoice(inClient, paymentHash);
      runInBackground(dispatch(listLatestInvoices()));
      return {};
    });
    await logFailure(canceling);
  };

export const listLatestInvoices = (): Command => async (dispatch, getState) => {
  const { client } = getState().ln;
  if (!client) return;
  const { invoices } = await ln.listInvoices(client, true);
  dispatch({ type: "LNWALLET_LATESTINVOICES_UPDATED", invoices });
};

/** Often, because a longer timer would be late after the computer was asleep. */
const EXPIRY_CHECK_MS = 1000;

/** Reads the invoices again as soon as one has expired: the daemon does not announce it. */
export const followExpiries = (): Step => (dispatch, getState, session) => {
  const { client } = getState().ln;
  const stop = session.every(EXPIRY_CHECK_MS, () => {
    const { client: current, invoices } = getState().ln;
    if (current !== client) return stop();
    const hasExpired = ({ status, creationDate, expiry }: LNInvoice) =>
      status === INVOICE_STATUS_OPEN && creationDate + expiry < Date.now() / 1000;
    if (invoices.some(hasExpired))
      runInBackground(session.once("expired invoices", () => dispatch(listLatestInvoices())));
  });
};

const CHANGES = {
  settled: "LNWALLET_INVOICE_SETTLED",
  expired: "LNWALLET_INVOICE_EXPIRED",
  canceled: "LNWALLET_INVOICE_CANCELED",
  open: "LNWALLET_INVOICE_OPENED",
  "": "LNWALLET_INVOICE_OPENED",
} as const;

/** Adds or replaces an invoice; the newest comes first. */
export const takeInvoice =
  (invoice: LNInvoice): Step =>
  (dispatch, getState, session) => {
    const invoices = [...getState().ln.invoices];
    const place = invoices.findIndex(({ addIndex }) => addIndex === invoice.addIndex);
    if (place < 0) invoices.unshift(invoice);
    else invoices[place] = invoice;
    dispatch({ type: CHANGES[invoice.status], invoice, invoices });
    runInBackground(dispatch(updateLNChannelBalances()));
    for (const reload of [updateLNChannelBalances, updateChannelList]) {
      session.after(LISTS_DELAY, () => runInBackground(dispatch(reload())));
    }
  };

export const changeInvoiceFilter =
  (invoiceFilter: LnListFilter): Command =>
  async (dispatch) => {
    dispatch({ type: "LNWALLET_CHANGE_INVOICE_FILTER", invoiceFilter });
  };
