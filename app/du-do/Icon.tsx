import type { ComponentProps } from "react";
import { type IconType, iconPaths } from "./iconPaths.ts";

export type IconProps = Omit<ComponentProps<"svg">, "type"> & { type: IconType };

/** A small drawing in the colour of the surrounding text. Screen readers ignore it: its button or text has the name. */
export const Icon = ({ type, width = 20, height = width, strokeWidth = 1.75, ...props }: IconProps) => (
  <svg
    viewBox="0 0 24 24"
    width={width}
    height={height}
    fill="none"
    stroke="currentColor"
    strokeWidth={strokeWidth}
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
    {...props}
  >
    {iconPaths[type].map((line) => (
      <path key={line} d={line} />
    ))}
  </svg>
);
