/*
 * Draws a slider with one handle or a range with two, and fills the track between its ends. The
 * handles' values come from the caller; positions are computed from them as shares of the scale
 * and given to the stylesheet as custom properties. A move is reported to the handle whose value
 * changed.
 */
import { Slider as Range, SliderThumb, SliderTrack } from "react-aria-components/Slider";
import { useIntl } from "react-intl";
import { classNames } from "./classNames.ts";
import styles from "./Slider.module.css";

export type SliderHandle = {
  value: number;
  onChange: (value: number) => void;
  className?: string;
  "aria-label"?: string;
};

export type SliderProps = {
  /** One handle, or two that mark a range. */
  handles: readonly SliderHandle[];
  /**
   * Follows from the number of handles unless given; false shows just the first handle.
   */
  double?: boolean;
  axis?: "x" | "y";
  min?: number;
  max?: number;
  step?: number;
  disabled?: boolean;
  className?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
};

export const Slider = ({
  handles,
  double = handles.length > 1,
  axis = "x",
  min = 0,
  max = 100,
  step = 1,
  disabled,
  className,
  ...labels
}: SliderProps) => {
  const { formatMessage } = useIntl();
  const ends = [
    formatMessage({ id: "controls.from", defaultMessage: "From" }),
    formatMessage({ id: "controls.to", defaultMessage: "To" }),
  ];
  const shown = double ? handles : handles.slice(0, 1);
  const values = shown.map(({ value }) => value);
  // A value's place on the scale, held within 0 and 1. An empty scale gives 0 instead of dividing
  // by zero.
  const part = (value: number) => (max > min ? Math.min(1, Math.max(0, (value - min) / (max - min))) : 0);
  // On a scale from 0 to 200, handles at 50 and 150 give 0.25 and 0.75, so the fill starts at 25%
  // and is 50% long. A single handle at 50 fills from 0 to 25%.
  const [from, to] = double ? [part(values[0] ?? min), part(values[1] ?? max)] : [0, part(values[0] ?? min)];
  const selected = { "--from": `${from * 100}%`, "--length": `${Math.max(0, to - from) * 100}%` };
  return (
    <Range
      value={values}
      onChange={(changed) =>
        changed.forEach((value, index) => {
          // The slider reports all values at once; comparing with the rendered ones spares the
          // handle that did not move.
          if (value !== values[index]) shown[index]?.onChange(value);
        })
      }
      minValue={min}
      maxValue={max}
      step={step}
      orientation={axis === "x" ? "horizontal" : "vertical"}
      isDisabled={disabled}
      className={classNames(styles.slider, styles[axis])}
      aria-label={formatMessage({ id: "controls.range", defaultMessage: "Range" })}
      {...labels}
    >
      <SliderTrack className={classNames(styles.track, className)} style={selected as React.CSSProperties}>
        {shown.map((handle, index) => (
          <SliderThumb
            // biome-ignore lint/suspicious/noArrayIndexKey: a handle is its place
            key={index}
            index={index}
            aria-label={handle["aria-label"] ?? (double ? ends[index] : undefined)}
            className={classNames(styles.handle, handle.className)}
          />
        ))}
      </SliderTrack>
    </Range>
  );
};
