/*
 * Builds one theme from the current one, in which the plain tab keys take the values of the
 * tabbed-page keys, and makes it the default theme for its children.
 */
import { type ReactNode, useMemo } from "react";
import { getThemeProperty, type Theme, ThemeProvider, useTheme } from "#app/du-do/index.ts";

const NAME = "tabbedPageCustomThemeName";
/**
 * One shared object: a new default on each render would make the memo below recompute every time.
 */
const unchanged: Theme = {};

type Props = {
  /** The theme keys to override. */
  themes?: Theme;
  children: ReactNode;
};

/** Provides the tabs below it with colours for their background. */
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
