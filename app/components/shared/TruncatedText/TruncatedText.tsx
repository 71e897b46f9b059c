import { Tooltip } from "#app/du-do/index.ts";

type Props = {
  text: string;
  /** The number of characters that are kept; 0 keeps the whole text. */
  max?: number;
  /** Shows the whole text in a tooltip. */
  showTooltip?: boolean;
  tooltipClassName?: string;
};

/** Truncates a text in the middle, because people compare the ends of a hash. */
const truncate = (text: string, max: number) => {
  const excess = text.length - max;
  const middle = Math.ceil(text.length / 2);
  const front = Math.ceil(excess / 2);
  return `${text.slice(0, middle - front)}...${text.slice(middle + excess - front)}`;
};

export const TruncatedText = ({ text, max = 0, showTooltip, tooltipClassName }: Props) => {
  if (max <= 0 || text.length <= max) return text;
  const shown = truncate(text, max);
  if (!showTooltip) return shown;
  return (
    <Tooltip content={text} contentClassName={tooltipClassName}>
      {shown}
    </Tooltip>
  );
};
