import { type ReactNode, useCallback, useState } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./AnimatedContainer.module.css";

type Props = { show?: boolean; childrenClassName?: string; children?: ReactNode };

/** Opens to the height of its content, whatever that becomes, and closes to nothing. */
export const AnimatedContainer = ({ show, childrenClassName, children }: Props) => {
  const [height, setHeight] = useState(0);
  const measured = useCallback((content: HTMLDivElement) => {
    const observer = new ResizeObserver(() => setHeight(content.offsetHeight));
    observer.observe(content);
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
