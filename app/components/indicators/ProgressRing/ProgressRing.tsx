type Props = {
  /** Of the whole image, in pixels. */
  radius: number;
  stroke: number;
  /** In percent. */
  progress: number;
};

/** A progress ring over a dotted one, in the colour of the surrounding text. */
export const ProgressRing = ({ radius, stroke, progress }: Props) => {
  const innerRadius = radius - 2 * stroke;
  const circumference = 2 * Math.PI * innerRadius;
  const circle = { cx: radius, cy: radius, r: innerRadius, fill: "transparent", strokeWidth: stroke };
  return (
    <svg width={2 * radius} height={2 * radius} aria-hidden="true">
      <circle
        {...circle}
        stroke="#2970ff"
        strokeDasharray={`${circumference} ${circumference}`}
        strokeDashoffset={circumference - (progress / 100) * circumference}
      />
      <circle {...circle} strokeDasharray="2.5, 3" />
    </svg>
  );
};
