/*
 * Copies a given text on a click and confirms it beside the icon. The confirmation appears only if
 * `copyText` reports success, and it stays until the pointer leaves the icon rather than for a
 * fixed time.
 */
import { useState } from "react";
import { ButtonIcon, classNames, copyText, getThemeProperty, useTheme } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./CopyToClipboardButton.module.css";

type Props = { textToCopy: string; className?: string };

export const CopyToClipboardButton = ({ textToCopy, className }: Props) => {
  const { theme } = useTheme();
  // Switches only a class: the status element stays in the page while its message is hidden.
  const [isHidden, setHidden] = useState(true);
  return (
    <div className={classNames(styles.box, className)}>
      <span className={classNames(styles.success, isHidden && styles.hidden)} role="status">
        <T id="clipboard.copied" m="Copied" />
      </span>
      <ButtonIcon
        type="copyToClipboard"
        iconBackgroundColor={getThemeProperty(theme, "accent-blue")}
        aria-label="Copy"
        onClick={async () => {
          if (await copyText(textToCopy)) setHidden(false);
        }}
        onMouseLeave={() => setHidden(true)}
      />
    </div>
  );
};
