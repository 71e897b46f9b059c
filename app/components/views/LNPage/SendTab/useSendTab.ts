/*
 * Holds the logic of the sending tab: the request in the field from typing to payment, and the
 * filtered list of payments. Outstanding payments in the store, keyed by payment hash, are what
 * both blocks a second payment and decides whether a failed one returns to the form.
 */
import { useMemo, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { changePaymentFilter } from "#app/actions/LNActions.ts";
import type { LNSendResponse } from "#app/constants/lightning.ts";
import * as selectors from "#app/selectors/index.ts";
import type { PaymentListEntry } from "#app/selectors/ln.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { filteredList } from "../hooks/filteredList.ts";
import { useListFilter } from "../hooks/useListFilter.ts";
import { useLNPage } from "../hooks/useLNPage.ts";
import { useSelected } from "../hooks/useSelected.ts";
import { useDecodedRequest } from "./useDecodedRequest.ts";

const EMPTY = { payRequest: "", sendValueAtom: null as number | null };

/** The payment request in the field. The typed amount is reset when it changes. */
export const usePayment = () => {
  const dispatch = useDispatch();
  const { decodePayRequest, sendPayment } = useLNPage();
  const [{ payRequest, sendValueAtom }, setPayment] = useState(EMPTY);
  const decoding = useDecodedRequest(payRequest, decodePayRequest);
  const pending = useSelector(selectors.lnOutstandingPayments);
  const onPayRequestChanged = (text: string) => {
    const request = text.trim();
    // Returning the same object keeps the typed amount: pasting the same request with a trailing
    // space changes nothing.
    setPayment((before) => (before.payRequest === request ? before : { ...EMPTY, payRequest: request }));
  };
  const send = async (paymentHash: string) => {
    // `payRequest` and `sendValueAtom` below keep the values from the render of the click, so
    // emptying the form does not affect what is sent or restored.
    setPayment(EMPTY);
    let answer: LNSendResponse | undefined;
    try {
      answer = await sendPayment(payRequest, sendValueAtom || 0);
    } finally {
      // the user declined, or it failed; but one that is still pending may have been paid
      const isPending = dispatch((_, getState) => paymentHash in selectors.lnOutstandingPayments(getState()));
      // The store is read afresh above, because `pending` dates from before the payment. A request
      // that the user has entered meanwhile is not overwritten.
      if (!answer && !isPending) setPayment((now) => (now.payRequest ? now : { payRequest, sendValueAtom }));
    }
  };
  return {
    ...decoding,
    isUnderWay: decoding.decodedPayRequest !== undefined && decoding.decodedPayRequest.paymentHash in pending,
    payRequest,
    sendValueAtom,
    onPayRequestChanged,
    onSendValueChanged: ({ atomValue }: { atomValue: number }) =>
      setPayment((before) => ({ ...before, sendValueAtom: atomValue })),
    /**
     * The bridge asks the user to confirm the payment; its result is shown as a notice. The form is emptied at once, and
     * filled again if nothing was paid.
     */
    onSendPayment: () => {
      // The hash is passed along now, since emptying the form also drops the decoded request.
      if (decoding.decodedPayRequest) runInBackground(send(decoding.decodedPayRequest.paymentHash));
    },
  };
};

/**
 * Shared by the filter and the selection, so both identify a payment in the same way.
 */
const hashOf = ({ paymentHash }: PaymentListEntry) => paymentHash;

/**
 * The selection is looked up in `all` and not in the filtered `payments`, so it does not depend on
 * the filter.
 */
export const usePaymentList = () => {
  const dispatch = useDispatch();
  const all = useSelector(selectors.lnPaymentEntries);
  const filter = useSelector(selectors.lnPaymentFilter);
  const payments = useMemo(
    () => filteredList(all, filter, { hashOf, statusOf: selectors.paymentStatus }),
    [all, filter],
  );
  const [selectedPayment, setSelectedPayment] = useSelected(all, hashOf);
  const controls = useListFilter(filter, (changed) => runInBackground(dispatch(changePaymentFilter(changed))), {
    isLostOnLeaving: true,
  });
  return { ...controls, filter, payments, selectedPayment, setSelectedPayment, tsDate: useSelector(selectors.tsDate) };
};
