import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import { StandalonePageBody } from "../StandalonePageBody/StandalonePageBody.tsx";
import styles from "./StandalonePage.module.css";

type Props = { header?: ReactNode; className?: string; children?: ReactNode };

/** A page without tabs. Without a header its children define their own layout. */
export const StandalonePage = ({ header, className, children }: Props) => (
  <div className={classNames(styles.page, className)}>
    {header}
    {header ? <StandalonePageBody>{children}</StandalonePageBody> : children}
  </div>
);
