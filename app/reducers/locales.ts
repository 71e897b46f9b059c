/** The interface's languages, fixed when the page starts. */
import { locales as all, type Locale } from "#app/i18n/locales/index.ts";

export type LocalesState = readonly Locale[];

export const locales = (state: LocalesState = all): LocalesState => state;
