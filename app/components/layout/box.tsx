import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";

export type BoxProps = { className?: string; children?: ReactNode };

/** A plain element with a class for layout and style. */
export const box = (Element: "div" | "h1" | "p" | "section", ownClass?: string) => {
  const Box = ({ className, children }: BoxProps) => (
    <Element className={classNames(ownClass, className)}>{children}</Element>
  );
  return Box;
};
