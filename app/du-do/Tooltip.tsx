import { type ReactNode, useEffect, useId, useRef, useState } from "react";
import { Tooltip as Floating, TooltipTriggerStateContext } from "react-aria-components/Tooltip";
import { classNames } from "./classNames.ts";
import styles from "./Tooltip.module.css";

export type TooltipProps = {
  content: ReactNode;
  children: ReactNode;
  placement?: "top" | "right" | "bottom" | "left";
  disabled?: boolean;
  /** For the element around the children. */
  className?: string;
  /** For the tooltip itself. */
  contentClassName?: string;
};

const focusable = "button, a[href], input, select, textarea, [tabindex]";

/** Shows a tooltip beside its children while they are hovered or focused. */
export const Tooltip = ({
  content,
  children,
  placement = "top",
  disabled,
  className,
  contentClassName,
}: TooltipProps) => {
  const [isOpen, setOpen] = useState(false);
  const place = useRef<HTMLSpanElement>(null);
  const id = useId();
  const state = { isOpen, open: () => setOpen(true), close: () => setOpen(false), shouldSkipAnimation: true };
  const isShown = isOpen && !disabled && Boolean(content);

  useEffect(() => {
    if (!isShown) return;
    const described = place.current?.querySelector(focusable);
    described?.setAttribute("aria-describedby", id);
    return () => described?.removeAttribute("aria-describedby");
  }, [isShown, id]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the children are what one uses; this only watches them
    <span
      ref={place}
      className={classNames(styles.place, className)}
      onPointerEnter={() => setOpen(true)}
      onPointerLeave={() => setOpen(false)}
      onFocus={({ target }) => setOpen(target.matches(":focus-visible"))}
      onBlur={() => setOpen(false)}
      onKeyDown={({ key }) => key === "Escape" && setOpen(false)}
    >
      {children}
      {isShown && (
        <TooltipTriggerStateContext value={state}>
          <Floating
            triggerRef={place}
            // a landmark, so that screen readers can jump to it
            UNSTABLE_portalContainer={place.current?.closest("main") ?? undefined}
            placement={placement}
            offset={8}
            className={classNames(styles.box, contentClassName)}
          >
            <span id={id}>{content}</span>
          </Floating>
        </TooltipTriggerStateContext>
      )}
    </span>
  );
};
