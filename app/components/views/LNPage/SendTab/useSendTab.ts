import { useMemo, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { changePaymentFilter } from "#app/actions/LNActions.ts";
import * as selectors from "#app/selectors/index.ts";
import type { PaymentListEntry } from "#app/selectors/ln.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { filteredList } from "../hooks/filteredList.ts";
import { useListFilter } from "../hooks/useListFilter.ts";
import { useLNPage } from "../hooks/useLNPage.ts";
import { useSelected } from "../hooks/useSelected.ts";
import { useDecodedRequest } from "./useDecodedRequest.ts";

/** The payment request in the field. The typed amount is reset when it changes. */
export const usePayment = () => {
  const { decodePayRequest, sendPayment } = useLNPage();
  const [{ payRequest, sendValueAtom }, setPayment] = useState({ payRequest: "", sendValueAtom: 0 });
  const decoding = useDecodedRequest(payRequest, decodePayRequest);
  const onPayRequestChanged = (text: string) => {
    const request = text.trim();
    setPayment((before) => (before.payRequest === request ? before : { payRequest: request, sendValueAtom: 0 }));
  };
  return {
    ...decoding,
    payRequest,
    onPayRequestChanged,
    onSendValueChanged: ({ atomValue }: { atomValue: number }) =>
      setPayment((before) => ({ ...before, sendValueAtom: atomValue })),
    /** The bridge asks the user to confirm the payment; its result is shown as a notice. */
    onSendPayment: () => {
      if (!decoding.decodedPayRequest) return;
      onPayRequestChanged("");
      runInBackground(sendPayment(payRequest, sendValueAtom || 0));
    },
  };
};

const hashOf = ({ paymentHash }: PaymentListEntry) => paymentHash;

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
