/*
 * Shows a text as a button that copies it and confirms this in its tooltip and icon. A click reads
 * the rendered text from the page and awaits the copying; success sets the one piece of state,
 * which both tooltip and icon follow. Leaving the button with the pointer or the focus resets it.
 */
import { type ReactNode, useRef, useState } from "react";
import { classNames } from "./classNames.ts";
import { copyText } from "./copyText.ts";
import { Icon } from "./Icon.tsx";
import styles from "./Text.module.css";
import { Tooltip, type TooltipProps } from "./Tooltip.tsx";

type CopyableTextProps = {
  id?: string;
  /** The tooltip. */
  hoverText?: ReactNode;
  /** Truncates a text that does not fit; the whole text is copied. */
  truncate?: boolean;
  tooltipPlacement?: TooltipProps["placement"];
  className?: string;
  children: ReactNode;
};

/** Copies its text when clicked. */
export const CopyableText = ({
  id,
  hoverText = "Copy to clipboard",
  truncate = true,
  tooltipPlacement,
  className,
  children,
}: CopyableTextProps) => {
  const text = useRef<HTMLSpanElement>(null);
  const [isCopied, setCopied] = useState(false);
  const copy = async () => {
    // Children can be any nodes, so the string comes from the rendered span; truncation by style
    // leaves its textContent whole. A falsy result keeps the usual tooltip.
    if (await copyText(text.current?.textContent ?? "")) setCopied(true);
  };
  return (
    <Tooltip content={isCopied ? "Copied" : hoverText} placement={tooltipPlacement}>
      <button
        type="button"
        id={id}
        className={classNames(styles.highlighted, styles.copyable, className)}
        onClick={copy}
        onPointerLeave={() => setCopied(false)}
        onBlur={() => setCopied(false)}
      >
        <span ref={text} className={classNames(styles.copied, truncate && styles.truncated)}>
          {children}
        </span>
        <Icon type={isCopied ? "check" : "copyToClipboard"} width={14} strokeWidth={2} className={styles.mark} />
      </button>
    </Tooltip>
  );
};
