/*
 * Gives components the current locale's name and rerenders them when it changes.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useLocale = () => ({ currentLocaleName: useSelector(selectors.currentLocaleName) });
