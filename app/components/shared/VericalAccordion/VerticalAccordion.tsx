/*
 * Draws a header with an arrow button and an animated container for the content. The owner holds
 * the open state: a click only calls `onToggleAccordion`, and nothing opens until `show` changes.
 * The button has no handler of its own; its clicks, including those from the keyboard, bubble to
 * the row, so adding one there would toggle twice.
 */
import { type ReactNode, useId } from "react";
import { classNames } from "#app/du-do/index.ts";
import { AnimatedContainer } from "../AnimatedContainer/index.ts";
import styles from "./VerticalAccordion.module.css";

type Props = {
  show?: boolean;
  header?: ReactNode;
  onToggleAccordion?: () => void;
  /**
   * Blocks the row's handler as well as the button, but does not close content that is already
   * shown.
   */
  disabled?: boolean;
  className?: string;
  headerClassName?: string;
  arrowClassName?: string;
  activeArrowClassName?: string;
  childrenClassName?: string;
  children?: ReactNode;
};

/** A heading that expands the content below it. A controlled component. */
export const VerticalAccordion = ({
  show,
  header,
  onToggleAccordion,
  disabled,
  className,
  headerClassName,
  arrowClassName,
  activeArrowClassName,
  childrenClassName,
  children,
}: Props) => {
  // Unique for each accordion on a page; the button has no text and takes its accessible name from
  // the header.
  const headerId = useId();
  return (
    <div className={classNames(show && "active", className)}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the arrow is the button; the row only makes it larger */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: as above */}
      <div
        className={classNames(styles.header, disabled && styles.closed, headerClassName)}
        onClick={() => !disabled && onToggleAccordion?.()}
      >
        <div id={headerId}>{header}</div>
        <button
          type="button"
          aria-labelledby={headerId}
          aria-expanded={Boolean(show)}
          disabled={disabled}
          className={classNames(
            styles.arrow,
            show && styles.openArrow,
            arrowClassName,
            show && activeArrowClassName,
            disabled && "disabled",
          )}
        />
      </div>
      <AnimatedContainer show={show} childrenClassName={childrenClassName}>
        {children}
      </AnimatedContainer>
    </div>
  );
};
