import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./LabelledValues.module.css";

type Props = { values: readonly { label: ReactNode; value: ReactNode }[]; className?: string };

/** Values with their labels, in columns if there is enough space. */
export const LabelledValues = ({ values, className }: Props) => (
  <dl className={classNames(styles.grid, className)}>
    {values.map(({ label, value }, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: values are never reordered
      <div key={at} className={styles.item}>
        <dt>{label}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
);
