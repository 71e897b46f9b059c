import { DEFAULT_DARK_THEME_NAME, DEFAULT_LIGHT_THEME_NAME } from "#app/du-do/index.ts";
import { isDark } from "./themes/values.ts";

/** The theme for the value of the `theme` setting. */
export const startThemeName = (stored: unknown): typeof DEFAULT_DARK_THEME_NAME | typeof DEFAULT_LIGHT_THEME_NAME =>
  isDark(stored) ? DEFAULT_DARK_THEME_NAME : DEFAULT_LIGHT_THEME_NAME;
