import { Children, type ComponentType, Fragment, type ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Join.module.css";

const DefaultSeparator = () => <span className={styles.separator}>•</span>;

type Props = { SeparatorComponent?: ComponentType; className?: string; children?: ReactNode };

/** Renders its children in a row with separators between them. Missing ones leave no gap. */
export const Join = ({ SeparatorComponent = DefaultSeparator, className, children }: Props) => (
  <div className={classNames(styles.join, className)}>
    {Children.toArray(children).map((child, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the children have no other identity, and keep their order
      <Fragment key={index}>
        {index > 0 && <SeparatorComponent />}
        {child}
      </Fragment>
    ))}
  </div>
);
