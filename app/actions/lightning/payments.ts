/**
 * Pays over the Lightning network. The bridge has the user confirm each payment. A payment without an answer from the
 * daemon stays pending until the daemon's list shows how it has ended: it must neither be shown as failed nor be sent
 * again before.
 */
import { ln } from "#app/bridge.ts";
import type { LNPaymentRequest, LNSendResponse } from "#app/constants/lightning.ts";
import { NO_ANSWER } from "#app/constants/messages.ts";
import type { StreamedResponse } from "#app/constants/records.ts";
import { base64ToHex } from "#app/helpers/byteActions.ts";
import { hasReason } from "#app/helpers/errors.ts";
import type { LnListFilter } from "#app/reducers/ln.ts";
import { type Command, type Step, WalletClosed } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { LISTS_DELAY, updateChannelList } from "./channels.ts";
import { updateLNChannelBalances } from "./nodeBalances.ts";
import { requireClient } from "./nodeClients.ts";
import { loading } from "./nodeData.ts";

/** The states of a payment in the daemon's list. */
const [IN_FLIGHT, SUCCEEDED, FAILED] = [1, 2, 3];
const PAYMENT_FAILED = "the payment has failed";

export const decodePayRequest =
  (paymentRequest: string): Command<LNPaymentRequest> =>
  async (_dispatch, getState) =>
    ln.decodePayReq(requireClient(getState(), "client", "not connected to a ln wallet"), paymentRequest);

export const listLatestPayments = loading(
  "payments",
  (client) => ln.listPayments(client),
  (payments) => ({ type: "LNWALLET_LATESTPAYMENTS_UPDATED", payments }),
);

/**
 * Resolves with the daemon's answer, or with undefined when the user declines. The amount, in atoms, is used only if
 * the payment request names none.
 */
export const sendPayment =
  (paymentRequest: string, atoms = 0): Command<LNSendResponse | undefined> =>
  async (dispatch, getState) => {
    const client = requireClient(getState(), "client", "not connected to a ln wallet");
    const decoded = await ln.decodePayReq(client, paymentRequest);
    if (decoded.paymentHash in getState().ln.outstandingPayments) throw new Error("this payment is already under way");
    let stream: StreamedResponse<LNSendResponse>;
    try {
      stream = await ln.sendPayment(client, paymentRequest, atoms);
    } catch (error) {
      if (hasReason(error, "DECLINED")) return undefined;
      dispatch({ type: "LNWALLET_SENDPAYMENT_FAILED", error, rhashHex: null, payData: { decoded } });
      throw error;
    }
    const { paymentHash: rhashHex } = decoded;
    return new Promise((resolve, reject) => {
      // the list shows the amount also for a request that names none
      const payData = { resolve, reject, decoded: { ...decoded, numAtoms: decoded.numAtoms || atoms } };
      dispatch({ type: "LNWALLET_SENDPAYMENT_ATTEMPT", payReq: paymentRequest, rhashHex, payData });
      dispatch(handlePaymentStream(stream, rhashHex));
    });
  };

const succeed =
  (rhashHex: string): Step =>
  (dispatch, _getState, session) => {
    dispatch({ type: "LNWALLET_SENDPAYMENT_SUCCESS", rhashHex });
    runInBackground(dispatch(listLatestPayments()));
    for (const update of [updateLNChannelBalances, updateChannelList]) {
      session.after(LISTS_DELAY, () => runInBackground(dispatch(update())));
    }
  };

/** The delay before the daemon's list is read again. */
const WATCH_DELAY = 5000;
/** How often a payment must be missing from the list, which a request on its way to the daemon still is. */
const ABSENCES = 3;

/** Waits for the end of a payment that has no stream. */
const watchPayment =
  (rhashHex: string): Command =>
  async (dispatch, getState, session) => {
    const { client } = getState().ln;
    let absences = 0;
    let isReported = false;
    for (; client; await session.pause(WATCH_DELAY)) {
      const payment = getState().ln.outstandingPayments[rhashHex];
      if (getState().ln.client !== client || !payment) return;
      try {
        const listed = await ln.listPayments(client, true);
        const status = listed.find(({ paymentHash }) => paymentHash === rhashHex)?.status;
        if (status === SUCCEEDED) return dispatch(succeed(rhashHex));
        absences += status === undefined ? 1 : 0;
        if (status !== FAILED && absences < ABSENCES) continue;
      } catch (error) {
        if (error instanceof WalletClosed) throw error;
        if (!isReported) dispatch({ type: "LNWALLET_SENDPAYMENT_UNKNOWN", error });
        isReported = true;
        continue;
      }
      const payData = { paymentError: PAYMENT_FAILED, ...payment };
      dispatch({ type: "LNWALLET_SENDPAYMENT_FAILED", error: PAYMENT_FAILED, rhashHex, payData });
      return;
    }
  };

/** Lists payments as pending that were already in flight when the page started. */
export const resumePayments = (): Command => async (dispatch, getState) => {
  const client = requireClient(getState());
  for (const { status, paymentHash, paymentRequest, valueAtoms } of await ln.listPayments(client, true)) {
    if (status !== IN_FLIGHT || !paymentRequest) continue;
    const decoded = { ...(await ln.decodePayReq(client, paymentRequest)), numAtoms: valueAtoms };
    if (paymentHash in getState().ln.outstandingPayments) continue;
    const payData = { resolve: () => {}, reject: () => {}, decoded };
    dispatch({ type: "LNWALLET_SENDPAYMENT_ATTEMPT", payReq: paymentRequest, rhashHex: paymentHash, payData });
    runInBackground(dispatch(watchPayment(paymentHash)));
  }
};

const handlePaymentStream =
  (stream: StreamedResponse<LNSendResponse>, rhashHex: string): Step =>
  (dispatch, getState, session) => {
    const outstanding = (hash: string) => getState().ln.outstandingPayments[hash];

    const onAnswer = (answer: LNSendResponse) => {
      const hash = base64ToHex(answer.paymentHash) || rhashHex;
      const payment = outstanding(hash);
      const { paymentError } = answer;
      if (paymentError) {
        payment?.reject(new Error(paymentError));
        // undefined if an earlier answer has already settled the payment
        if (payment) {
          const payData = { paymentError, ...payment };
          dispatch({ type: "LNWALLET_SENDPAYMENT_FAILED", error: paymentError, rhashHex: hash, payData });
        }
      } else {
        payment?.resolve(answer);
        dispatch(succeed(hash));
        stream.cancel();
      }
    };

    const onLost = (error: unknown) => {
      const payment = outstanding(rhashHex);
      if (!payment) return;
      payment.reject(error);
      runInBackground(dispatch(watchPayment(rhashHex)));
    };

    dispatch({ type: "LNWALLET_PAYSTREAM_CREATED", payStream: stream });
    session.follow(stream, { data: onAnswer, end: (error) => onLost(error ?? NO_ANSWER) });
  };

export const changePaymentFilter =
  (paymentFilter: LnListFilter): Command =>
  async (dispatch) => {
    dispatch({ type: "LNWALLET_CHANGE_PAYMENT_FILTER", paymentFilter });
  };
