import { AnimatePresence, type MotionStyle, motion, type TargetAndTransition } from "motion/react";
import { type ComponentType, type CSSProperties, type ReactNode, useMemo } from "react";
import { useTheming } from "#app/hooks/index.ts";

/** Style values with their transitions. */
type Style = TargetAndTransition;

type Item = { key: string; style: Style; data: ReactNode };

type Props = {
  styles: readonly Item[];
  /** The initial style of a new item. */
  willEnter?: (item: Item) => Style;
  /** The final style of a removed item. */
  willLeave?: (item: Item) => Style;
  /** The initial styles of the first items, by key; without it they appear without an animation. */
  defaultStyles?: readonly Pick<Item, "key" | "style">[];
  mapStyles?: (style: Style) => Style;
  /** Replaces the plain element around each item. */
  wrapperComponent?: ComponentType<{ style?: CSSProperties; children?: ReactNode }>;
  className?: string;
};

const asItIs = (style: Style) => style;

/** A list with animations for added and removed items, if animations are enabled. */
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
