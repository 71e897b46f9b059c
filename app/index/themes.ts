/*
 * Puts together the light and the dark theme for the page's `ThemeProvider`.
 */
import {
  DEFAULT_DARK_THEME_NAME,
  DEFAULT_LIGHT_THEME_NAME,
  defaultDarkTheme,
  defaultLightTheme,
} from "#app/du-do/index.ts";
import { darkTheme, icons, lightTheme, sharedTheme } from "#app/style/themes/index.ts";

/**
 * Later spreads win: the app's values replace the defaults of equal name.
 */
export const themes = {
  [DEFAULT_LIGHT_THEME_NAME]: { ...defaultLightTheme, ...sharedTheme, ...lightTheme, ...icons },
  [DEFAULT_DARK_THEME_NAME]: { ...defaultDarkTheme, ...sharedTheme, ...darkTheme, ...icons },
};
