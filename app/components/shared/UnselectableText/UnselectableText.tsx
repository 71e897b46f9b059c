import type { ComponentProps } from "react";

type Props = Omit<ComponentProps<"p">, "children"> & { children: string };

/** A text that can be read but neither selected nor copied: CSS generates it. */
export const UnselectableText = ({ children, ...props }: Props) => <p {...props} data-pseudo-content={children} />;
