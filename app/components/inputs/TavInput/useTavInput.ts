import { useEffect, useRef, useState } from "react";
import { type CurrencyDisplay, TAV } from "#app/constants/quelmont.ts";
import { MAX_TAV_AMOUNT, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import type { InputChange } from "../Input/Input.tsx";

/** Atoms; null, an empty text and 0 clear the field. */
export type TypedAmount = number | null | "";

/** The fields of an edit's event, the text as typed, and the atoms that it stands for: not-a-number for no amount. */
export type AmountReport = Pick<InputChange, "target" | "currentTarget" | "type"> & {
  value: string;
  atomValue: number;
};

const atomsOf = (text: string, unit: CurrencyDisplay): number =>
  unit === TAV ? Math.trunc(Number.parseFloat(text) * UNIT_DIVISOR + 0.5) : Number.parseInt(text, 10);

const textOf = (amount: TypedAmount | undefined, unit: CurrencyDisplay): string => {
  if (typeof amount !== "number" || Number.isNaN(amount)) return "";
  // never "1e-8"
  return unit === TAV ? (amount / UNIT_DIVISOR).toFixed(8).replace(/\.?0+$/, "") : String(amount);
};

export const useTavInput = (amount: TypedAmount | undefined, onChangeAmount?: (report: AmountReport) => void) => {
  const unit = useSelector(selectors.currencyDisplay);
  const [text, setText] = useState(() => textOf(amount, unit));
  const isTyping = useRef(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the amount clears the field
  useEffect(() => {
    // an amount that goes while one types is the caller's word for "0.", not a wish to clear the field
    if (!amount && !Number.isNaN(amount) && !isTyping.current) setText(textOf(amount, unit));
  }, [amount]);
  useEffect(() => {
    isTyping.current = false;
  });

  const atoms = atomsOf(text, unit);

  return {
    unit,
    text,
    isTooLarge: atoms > MAX_TAV_AMOUNT,
    onChange: (event: InputChange) => {
      const value = event.target.value;
      const typed = atomsOf(value, unit);
      const atomValue = typed > MAX_TAV_AMOUNT ? Number.NaN : typed;
      isTyping.current = true;
      setText(value);
      onChangeAmount?.({ ...event, value, atomValue });
    },
  };
};
