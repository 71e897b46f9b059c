/*
 * Holds the logic of the receiving tab: the state and checks of the form for a new invoice, and
 * the filtered list with its dialog. The form lives in local state and is lost on unmounting,
 * while the list's filter lives in the store and is changed by an action.
 */
import { useMemo, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { changeInvoiceFilter } from "#app/actions/LNActions.ts";
import type { LNInvoice } from "#app/constants/lightning.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { filteredList } from "../hooks/filteredList.ts";
import { useInvoiceDialog } from "../hooks/useInvoiceDialog.ts";
import { useListFilter } from "../hooks/useListFilter.ts";
import { useLNPage } from "../hooks/useLNPage.ts";

/** The daemon's limit. */
const MEMO_LENGTH = 639;

/**
 * `atomValue` is null for an untouched field and can be NaN for an unreadable one. Both become the
 * amount 0 below, so `isUnreadable` has to tell them apart.
 */
const EMPTY = { atomValue: null as number | null, isUnreadable: false, memo: "" };

/** The form for creating an invoice. Without an amount, the payer chooses it. */
export const useNewInvoice = () => {
  const { addInvoice, addInvoiceAttempt, channelBalances } = useLNPage();
  const [form, setForm] = useState(EMPTY);
  const { atomValue, isUnreadable, memo } = form;
  const amount = atomValue || 0;
  // An amount equal to the maximum is still allowed.
  const isTooMuch = amount > channelBalances.maxInboundAmount;

  const add = async () => {
    await addInvoice(memo, amount);
    // Reached only on success: if `addInvoice` rejects, the user's input stays in the form.
    setForm(EMPTY);
  };
  return {
    atomValue,
    memo,
    addInvoiceAttempt,
    isTooMuch,
    isFormValid: amount >= 0 && !isTooMuch && !isUnreadable,
    onValueChanged: ({ atomValue, value }: { atomValue: number; value: string }) =>
      // an invalid amount must not create an invoice without one
      setForm((before) => ({ ...before, atomValue, isUnreadable: value !== "" && Number.isNaN(atomValue) })),
    onMemoChanged: (text: string) => {
      // A text over the limit is refused whole, not cut: pasting 700 characters leaves the memo as
      // it was.
      if (text.length <= MEMO_LENGTH) setForm((before) => ({ ...before, memo: text }));
    },
    onAddInvoice: () => runInBackground(add()),
  };
};

/**
 * Kept outside the hook, so the memo below need not depend on it.
 */
const fields = {
  hashOf: ({ rHashHex }: LNInvoice) => rHashHex,
  statusOf: ({ status }: LNInvoice): string => status,
};

export const useInvoiceList = () => {
  const dispatch = useDispatch();
  const { invoices: all, tsDate } = useLNPage();
  const filter = useSelector(selectors.lnInvoiceFilter);
  const invoices = useMemo(() => filteredList(all, filter, fields), [all, filter]);
  const controls = useListFilter(filter, (changed) => runInBackground(dispatch(changeInvoiceFilter(changed))));
  return { ...controls, ...useInvoiceDialog(), filter, invoices, tsDate };
};
