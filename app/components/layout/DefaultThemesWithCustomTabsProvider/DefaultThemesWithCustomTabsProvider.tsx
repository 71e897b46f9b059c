import { type ReactNode, useMemo } from "react";
import { getThemeProperty, type Theme, ThemeProvider, useTheme } from "#app/du-do/index.ts";

const NAME = "tabbedPageCustomThemeName";
const unchanged: Theme = {};

type Props = {
  /** Theme keys that differ from the page's. */
  themes?: Theme;
  children: ReactNode;
};

/** Gives the tab strips below it the colours of the surface that they stand on. */
export const DefaultThemesWithCustomTabsProvider = ({ themes = unchanged, children }: Props) => {
  const { theme } = useTheme();
  const custom = useMemo(() => {
    const named = (key: string) => getThemeProperty(theme, key) ?? "";
    return {
      [NAME]: {
        ...theme,
        "tab-default-background": named("tab-default-background-tabbedpage"),
        "tab-default-color": named("tab-default-border-tabbedpage"),
        ...themes,
      },
    };
  }, [theme, themes]);
  return (
    <ThemeProvider themes={custom} defaultThemeName={NAME}>
      {children}
    </ThemeProvider>
  );
};
