import { Step } from "#app/components/layout/Step/Step.tsx";
import { classNames } from "#app/du-do/index.ts";
import type { BoxProps } from "../../../../layout/box.tsx";
import styles from "./Content.module.css";

/** The main text of a screen. If the content can change, pass a `step` that changes with it. */
export const Content = ({ className, children, step }: BoxProps & { step?: unknown }) => (
  <Step name={step} className={classNames(styles.content, className)}>
    {children}
  </Step>
);
