/**
 * Manages the focus between consecutive screens. A button that opens the next screen disappears together with the
 * focus; the new screen is focused instead, so that Tab, the arrow keys and screen readers continue there.
 */
import { type ReactNode, useEffect, useRef } from "react";
import { classNames } from "#app/du-do/index.ts";
import { isFocusLost } from "#app/helpers/dom.ts";
import styles from "./Step.module.css";

type Props = {
  /** Identifies the screen: when it changes, the new screen is focused. */
  name?: unknown;
  className?: string;
  children?: ReactNode;
};

/** Whether no control is focused: nothing is, or only a screen. */
export const isFocusFree = (): boolean =>
  isFocusLost() || Boolean(document.activeElement?.classList.contains(styles.step ?? ""));

export const Step = ({ name, className, children }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the screen changes
  useEffect(() => {
    if (isFocusFree()) place.current?.focus({ preventScroll: true });
  }, [name]);
  return (
    <div ref={place} tabIndex={-1} className={classNames(styles.step, className)}>
      {children}
    </div>
  );
};

/** A screen that replaces another one for a while. It always takes the focus, and restores it when it closes. */
export const Overlay = ({ onClose, children }: { onClose: () => void; children?: ReactNode }) => {
  const place = useRef<HTMLDivElement>(null);
  const opener = useRef(document.activeElement);
  useEffect(() => {
    const { current: from } = opener;
    place.current?.focus({ preventScroll: true });
    return () => {
      // after the previous screen has rendered again
      setTimeout(() => {
        if (isFocusFree() && from instanceof HTMLElement && from.isConnected) from.focus();
      });
    };
  }, []);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape is an alternative to the screen's own back button
    <div
      ref={place}
      tabIndex={-1}
      className={styles.overlay}
      onKeyDown={({ key, target }) => {
        // an open dialog or menu closes first
        const isOwn = place.current?.contains(target as Node) && !(target as Element).closest("[aria-expanded=true]");
        if (key === "Escape" && isOwn) onClose();
      }}
    >
      {children}
    </div>
  );
};
