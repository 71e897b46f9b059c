import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";

export type BoxProps = { className?: string; children?: ReactNode };

/** A piece that only gives its content a place and a look. */
export const box = (Element: "div" | "h1" | "p" | "section", ownClass?: string) => {
  const Box = ({ className, children }: BoxProps) => (
    <Element className={classNames(ownClass, className)}>{children}</Element>
  );
  return Box;
};
