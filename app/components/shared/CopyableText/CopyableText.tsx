/*
 * Adds this folder's style to the kit's component; the caller's class is appended, and other
 * properties pass through unchanged.
 */
import type { ComponentProps } from "react";
import { classNames, CopyableText as KitCopyableText } from "#app/du-do/index.ts";
import styles from "./CopyableText.module.css";

export const CopyableText = ({ className, ...props }: ComponentProps<typeof KitCopyableText>) => (
  <KitCopyableText {...props} className={classNames(styles.copyableText, className)} />
);
