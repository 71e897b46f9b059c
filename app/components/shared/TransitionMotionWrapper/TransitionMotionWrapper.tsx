import { AnimatePresence, type MotionStyle, motion, type TargetAndTransition } from "motion/react";
import { type ComponentType, type CSSProperties, type ReactNode, useMemo } from "react";
import { useTheming } from "#app/hooks/index.ts";

/** Style values, with the `transition` that leads to them. */
type Style = TargetAndTransition;

type Item = { key: string; style: Style; data: ReactNode };

type Props = {
  styles: readonly Item[];
  /** Where a new item starts. */
  willEnter?: (item: Item) => Style;
  /** Where a removed one goes before it vanishes. */
  willLeave?: (item: Item) => Style;
  /** Where the first items start, by their keys; without it they stand at their places at once. */
  defaultStyles?: readonly Pick<Item, "key" | "style">[];
  mapStyles?: (style: Style) => Style;
  /** Holds each item in the place of a plain block. */
  wrapperComponent?: ComponentType<{ style?: CSSProperties; children?: ReactNode }>;
  className?: string;
};

const asItIs = (style: Style) => style;

/** A list whose items come and go softly, while animations are on. */
export const TransitionMotionWrapper = (props: Props) => {
  const { styles, willEnter, willLeave, defaultStyles, mapStyles = asItIs, wrapperComponent, className } = props;
  const { uiAnimations } = useTheming();
  const Moving = useMemo(() => (wrapperComponent ? motion.create(wrapperComponent) : motion.div), [wrapperComponent]);
  const Still = wrapperComponent ?? "div";

  if (!uiAnimations) {
    const settled = ({ transition: _, ...style }: Style) => style as CSSProperties;
    return (
      <div className={className}>
        {styles.map(({ key, style, data }) => (
          <Still key={key} style={settled(mapStyles(style))}>
            {data}
          </Still>
        ))}
      </div>
    );
  }
  const startOf = (item: Item) => defaultStyles?.find(({ key }) => key === item.key)?.style ?? willEnter?.(item);
  return (
    <div className={className}>
      <AnimatePresence initial={Boolean(defaultStyles)}>
        {styles.map((item) => {
          const start = startOf(item);
          const end = willLeave?.(item);
          return (
            <Moving
              key={item.key}
              initial={start && (mapStyles(start) as MotionStyle as never)}
              animate={mapStyles(item.style)}
              exit={end && mapStyles(end)}
            >
              {item.data}
            </Moving>
          );
        })}
      </AnimatePresence>
    </div>
  );
};
