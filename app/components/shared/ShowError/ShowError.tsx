/*
 * Shows an error in a styled box, or nothing when `error` is falsy.
 */
import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";

export const ShowError = ({ error, className }: { error?: ReactNode; className?: string }) =>
  error ? <div className={classNames("error", className)}>{error}</div> : null;
