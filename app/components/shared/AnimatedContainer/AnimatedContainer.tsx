/*
 * Mounts the children while show is true and gives the outer element their measured height.
 * Without content the height is zero, which also makes the container transparent.
 */
import { type ReactNode, useCallback, useState } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./AnimatedContainer.module.css";

type Props = { show?: boolean; childrenClassName?: string; children?: ReactNode };

/** Animates between closed and the height of its content, which may change. */
export const AnimatedContainer = ({ show, childrenClassName, children }: Props) => {
  const [height, setHeight] = useState(0);
  // The callback must stay the same between renders. With a new one, React would detach and attach
  // the ref after each new height, and the cleanup would set the height back to zero every time.
  const measured = useCallback((content: HTMLDivElement) => {
    const observer = new ResizeObserver(() => setHeight(content.offsetHeight));
    observer.observe(content);
    // React runs this cleanup when the content is removed, and the height of zero then closes the
    // container.
    return () => {
      observer.disconnect();
      setHeight(0);
    };
  }, []);
  return (
    <div
      className={classNames(styles.container, show && styles.shown)}
      style={{ height, opacity: height === 0 ? 0 : 1 }}
    >
      {show && (
        <div ref={measured} className={classNames(styles.content, childrenClassName)}>
          {children}
        </div>
      )}
    </div>
  );
};
