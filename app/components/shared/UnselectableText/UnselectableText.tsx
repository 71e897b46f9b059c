import type { ComponentProps } from "react";

type Props = Omit<ComponentProps<"p">, "children"> & { children: string };

/** A text that can be read but neither selected nor copied: the style sheet draws it. */
export const UnselectableText = ({ children, ...props }: Props) => <p {...props} data-pseudo-content={children} />;
