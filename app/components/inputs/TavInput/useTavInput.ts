import { useEffect, useRef, useState } from "react";
import { type CurrencyDisplay, TAV } from "#app/constants/quelmont.ts";
import { MAX_TAV_AMOUNT, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import type { InputChange } from "../Input/Input.tsx";

/** Atoms; null, an empty text or 0 clears the field. */
export type TypedAmount = number | null | "";

/** The fields of a change event: the typed text, and its value in atoms, which is NaN for an invalid amount. */
export type AmountReport = Pick<InputChange, "target" | "currentTarget" | "type"> & {
  value: string;
  atomValue: number;
};

const atomsOf = (text: string, unit: CurrencyDisplay): number =>
  unit === TAV ? Math.trunc(Number.parseFloat(text) * UNIT_DIVISOR + 0.5) : Number.parseInt(text, 10);

const textOf = (amount: TypedAmount | undefined, unit: CurrencyDisplay): string => {
  if (typeof amount !== "number" || Number.isNaN(amount)) return "";
  // avoids exponents such as "1e-8"
  return unit === TAV ? (amount / UNIT_DIVISOR).toFixed(8).replace(/\.?0+$/, "") : String(amount);
};

export const useTavInput = (amount: TypedAmount | undefined, onChangeAmount?: (report: AmountReport) => void) => {
  const unit = useSelector(selectors.currencyDisplay);
  const [text, setText] = useState(() => textOf(amount, unit));
  const isTyping = useRef(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the amount clears the field
  useEffect(() => {
    // while the user types "0.", the caller may pass no amount, which must not clear the field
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
