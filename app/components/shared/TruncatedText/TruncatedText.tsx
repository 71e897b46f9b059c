import { Tooltip } from "#app/du-do/index.ts";

type Props = {
  text: string;
  /** How many characters stay; 0 leaves the text as it is. */
  max?: number;
  /** Shows the whole text in a tooltip. */
  showTooltip?: boolean;
  tooltipClassName?: string;
};

/** Takes what is too much out of the middle: the ends of a hash are what people compare. */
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
