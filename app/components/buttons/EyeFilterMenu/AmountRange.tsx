import { debounce } from "es-toolkit";
import { useEffect, useEffectEvent, useId, useMemo, useRef, useState } from "react";
import { useIntl } from "react-intl";
import { type CurrencyDisplay, TAV } from "#app/constants/quelmont.ts";
import { NumberInput, Slider } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./AmountRange.module.css";

type Side = "min" | "max";

export type AmountRangeProps = {
  unitDivisor: number;
  currencyDisplay: CurrencyDisplay;
  /** In atoms; missing or 0 for no limit. */
  minFilterValue?: number | null;
  maxFilterValue?: number | null;
  /**
   * Called with the handle's amount in the display unit, shortly after its last move. At the upper end of the range it
   * is 0, for no limit.
   */
  onChangeSlider: (value: number, side: Side) => void;
};

const REPORT_PAUSE_MS = 500;
const WIDEST = 100;

const useAmountRange = (props: AmountRangeProps) => {
  const { unitDivisor, currencyDisplay, minFilterValue, maxFilterValue } = props;
  const shown = (atoms: number) => (currencyDisplay === TAV ? atoms / unitDivisor : atoms);
  // without an upper limit, its handle stays at the end of the range
  const [limits, setLimits] = useState<{ min: number; max?: number }>({
    min: minFilterValue ? shown(minFilterValue) : 0,
    max: maxFilterValue ? shown(maxFilterValue) : undefined,
  });
  const [range, setRange] = useState(() => {
    const { max = 0 } = limits;
    // leaves room above the limit, because the end of the range means none
    return { min: 0, max: max < WIDEST ? WIDEST : 2 * max };
  });

  const onChangeSlider = useEffectEvent(props.onChangeSlider);
  const report = useMemo(
    () => debounce((value: number, side: Side) => onChangeSlider(value, side), REPORT_PAUSE_MS),
    [],
  );
  const movedLast = useRef<Side>("min");
  // a pending change is reported when the menu closes
  useEffect(() => () => report.flush(), [report]);

  return {
    amounts: { min: limits.min, max: limits.max ?? range.max },
    hasUpperLimit: limits.max !== undefined,
    range,
    moveHandle: (side: Side) => (value: number) => {
      const limit = side === "max" && value >= range.max ? undefined : value;
      setLimits((before) => ({ ...before, [side]: limit }));
      if (movedLast.current !== side) report.flush();
      movedLast.current = side;
      report(limit ?? 0, side);
    },
    /** Ignores an invalid number, and a limit on the wrong side of the other one. */
    typeEnd: (side: Side, typed: string) => {
      const changed = { ...range, [side]: Number.parseInt(typed, 10) };
      if (changed.min < changed.max) setRange(changed);
    },
  };
};

export const AmountRange = (props: AmountRangeProps) => {
  const { currencyDisplay } = props;
  const { amounts, hasUpperLimit, range, moveHandle, typeEnd } = useAmountRange(props);
  const [isExpanded, setExpanded] = useState(false);
  const id = useId();
  const fields = [
    { side: "min", label: <T id="history.min.value" m="Slider min" />, lowest: 0 },
    { side: "max", label: <T id="history.max.value" m="Slider max" />, lowest: undefined },
  ] as const;
  return (
    <div className={styles.rangeContainer}>
      <div className={styles.rangeLabel}>
        <T id="history.amount.range" m="Amount Range" />
        <button
          type="button"
          aria-label={useIntl().formatMessage({ id: "history.amount.editRange", defaultMessage: "Edit the range" })}
          aria-expanded={isExpanded}
          className={styles.kebab}
          onClick={() => setExpanded(!isExpanded)}
        />
      </div>
      <Slider
        double
        min={range.min}
        max={range.max}
        className={styles.slider}
        handles={[
          { value: amounts.min, onChange: moveHandle("min") },
          { value: amounts.max, onChange: moveHandle("max") },
        ]}
      />
      {isExpanded && (
        <div className={styles.amountsArea}>
          {fields.map(({ side, label, lowest }) => (
            <div key={side} className={styles.end}>
              <label htmlFor={`${id}-${side}`}>{label}:</label>
              <NumberInput
                id={`${id}-${side}`}
                className={styles.numberInput}
                value={range[side]}
                min={lowest}
                onChange={({ target }) => typeEnd(side, target.value)}
              />
            </div>
          ))}
        </div>
      )}
      <div className={styles.valueShower}>
        {`${amounts.min} ${currencyDisplay} - ${amounts.max}${hasUpperLimit ? "" : "+"} ${currencyDisplay}`}
      </div>
    </div>
  );
};
