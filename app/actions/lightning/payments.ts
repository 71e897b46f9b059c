/**
 * Pays over the Lightning network. The bridge has the user confirm each payment. A payment without an answer from the
 * daemon stays pending: it may have succeeded, so it must never be shown as failed.
 */
import { ln } from "#app/bridge.ts";
import type { LNPaymentRequest, LNSendResponse } from "#app/constants/lightning.ts";
import type { StreamedResponse } from "#app/constants/records.ts";
import { base64ToHex } from "#app/helpers/byteActions.ts";
import { hasReason } from "#app/helpers/errors.ts";
import type { LnListFilter } from "#app/reducers/ln.ts";
import type { Command, Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { LISTS_DELAY, updateChannelList } from "./channels.ts";
import { updateLNChannelBalances } from "./nodeBalances.ts";
import { requireClient } from "./nodeClients.ts";

export const decodePayRequest =
  (paymentRequest: string): Command<LNPaymentRequest> =>
  async (_dispatch, getState) =>
    ln.decodePayReq(requireClient(getState(), "client", "not connected to a ln wallet"), paymentRequest);

export const listLatestPayments = (): Command => async (dispatch, getState) => {
  const { client } = getState().ln;
  if (client) dispatch({ type: "LNWALLET_LATESTPAYMENTS_UPDATED", payments: await ln.listPayments(client) });
};

/**
 * Resolves with the daemon's answer, or with undefined when the user declines. The amount, in atoms, is used only if
 * the payment request names none.
 */
export const sendPayment =
  (paymentRequest: string, atoms = 0): Command<LNSendResponse | undefined> =>
  async (dispatch, getState) => {
    const client = requireClient(getState(), "client", "not connected to a ln wallet");
    const decoded = await ln.decodePayReq(client, paymentRequest);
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

const handlePaymentStream =
  (stream: StreamedResponse<LNSendResponse>, rhashHex: string): Step =>
  (dispatch, getState, session) => {
    const outstanding = (hash: string) => getState().ln.outstandingPayments[hash];

    const reload = () => {
      runInBackground(dispatch(listLatestPayments()));
      for (const update of [updateLNChannelBalances, updateChannelList]) {
        session.after(LISTS_DELAY, () => runInBackground(dispatch(update())));
      }
    };

    const take = (answer: LNSendResponse) => {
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
        dispatch({ type: "LNWALLET_SENDPAYMENT_SUCCESS", rhashHex: hash });
        reload();
        stream.cancel();
      }
    };

    const lose = (error: unknown) => {
      const payment = outstanding(rhashHex);
      if (!payment) return;
      payment.reject(error);
      dispatch({ type: "LNWALLET_SENDPAYMENT_UNKNOWN", error });
      reload();
    };

    dispatch({ type: "LNWALLET_PAYSTREAM_CREATED", payStream: stream });
    session.follow(stream, { data: take, error: lose, end: () => lose("the daemon gave no answer") });
  };

export const changePaymentFilter =
  (paymentFilter: LnListFilter): Command =>
  async (dispatch) => {
    dispatch({ type: "LNWALLET_CHANGE_PAYMENT_FILTER", paymentFilter });
  };
