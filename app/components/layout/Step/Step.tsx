/**
 * Where the keyboard is on a road of screens. The focus goes with the button that led on; the next screen takes it, so
 * that Tab, the arrows and a screen reader go on there and not somewhere in the page.
 */
import { type ReactNode, useEffect, useRef } from "react";
import { classNames } from "#app/du-do/index.ts";
import { isFocusLost } from "#app/helpers/dom.ts";
import styles from "./Step.module.css";

type Props = {
  /** Another one is another screen. */
  name?: unknown;
  className?: string;
  children?: ReactNode;
};

/** Nothing is in use: the focus is gone, or only rests on a screen. */
export const isFocusFree = (): boolean =>
  isFocusLost() || Boolean(document.activeElement?.classList.contains(styles.step ?? ""));

export const Step = ({ name, className, children }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another step is what counts
  useEffect(() => {
    if (isFocusFree()) place.current?.focus({ preventScroll: true });
  }, [name]);
  return (
    <div ref={place} tabIndex={-1} className={classNames(styles.step, className)}>
      {children}
    </div>
  );
};

/** A screen in the place of another one. It takes the focus in any case, and gives it back when it closes. */
export const Overlay = ({ onClose, children }: { onClose: () => void; children?: ReactNode }) => {
  const place = useRef<HTMLDivElement>(null);
  const opener = useRef(document.activeElement);
  useEffect(() => {
    const { current: from } = opener;
    place.current?.focus({ preventScroll: true });
    return () => {
      // what lay below is drawn anew first
      setTimeout(() => {
        if (isFocusFree() && from instanceof HTMLElement && from.isConnected) from.focus();
      });
    };
  }, []);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the key works beside the screen's own way back
    <div
      ref={place}
      tabIndex={-1}
      className={styles.overlay}
      onKeyDown={({ key, target }) => {
        // a dialog or a menu that is open closes first
        const isOwn = place.current?.contains(target as Node) && !(target as Element).closest("[aria-expanded=true]");
        if (key === "Escape" && isOwn) onClose();
      }}
    >
      {children}
    </div>
  );
};
