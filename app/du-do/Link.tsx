import type { ComponentProps, ComponentType } from "react";
import { classNames } from "./classNames.ts";
import styles from "./Link.module.css";

export type LinkProps = ComponentProps<"button"> & {
  size?: "sm" | "md";
  /** Renders the link instead of the usual text. */
  customComponent?: ComponentType<Omit<LinkProps, "customComponent">>;
};

/** A text with a click handler that looks like a link. */
export const Link = ({ customComponent: Custom, size = "md", className, ...props }: LinkProps) =>
  Custom ? (
    <Custom size={size} className={className} {...props} />
  ) : (
    // biome-ignore lint/a11y/useSemanticElements: it has no address that a browser could follow
    <button type="button" role="link" className={classNames(styles.link, styles[size], className)} {...props} />
  );
