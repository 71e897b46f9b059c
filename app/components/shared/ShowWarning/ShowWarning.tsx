/*
 * Puts a warning in a styled box, which is rendered even without content.
 */
import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";

export const ShowWarning = ({ warn, className }: { warn: ReactNode; className?: string }) => (
  <div className={classNames("warning", className)}>{warn}</div>
);
