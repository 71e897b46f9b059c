/*
 * Starts a drag from a press on the box, unless the press hits an element that FIXED matches. The
 * built-in drag listener is off, so the pointer handler alone decides.
 */
import { type HTMLMotionProps, motion, useDragControls } from "motion/react";
import type { RefObject } from "react";

type Props = HTMLMotionProps<"div"> & { bounds: RefObject<HTMLElement | null> };

const FIXED = ".cancel-dragging, input, textarea, select";

/** A box that can be dragged with the mouse within its bounds. */
export const Draggable = ({ bounds, ...props }: Props) => {
  const dragControls = useDragControls();
  return (
    <motion.div
      {...props}
      drag
      dragControls={dragControls}
      dragListener={false}
      dragConstraints={bounds}
      dragMomentum={false}
      dragElastic={0}
      onPointerDown={(event) => {
        // closest also checks ancestors, so pressing something nested in an excluded element
        // starts no drag either.
        if (!(event.target as Element).closest(FIXED)) dragControls.start(event);
      }}
    />
  );
};
