/*
 * Takes both colours of its icon from the current theme. A click hands the address to the wallet
 * bridge, so there is no link element that could navigate the application's own window.
 */
import { wallet } from "#app/bridge.ts";
import { ButtonIcon, getThemeProperty, useTheme } from "#app/du-do/index.ts";

/** Opens a page of the documentation in the browser. */
export const DocButton = ({ docUrl, className }: { docUrl: string; className?: string }) => {
  const { theme } = useTheme();
  return (
    <ButtonIcon
      type="questionmark"
      iconBackgroundColor={getThemeProperty(theme, "grey-6")}
      iconColor={getThemeProperty(theme, "background-back-color")}
      aria-label="Documentation"
      className={className}
      onClick={() => wallet.openExternalURL(docUrl)}
    />
  );
};
