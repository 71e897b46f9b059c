/*
 * Connects LinkToAccounts to the store and the theme: a click dispatches the navigation, and the
 * icon colour follows the current theme.
 */
import { goToAccounts } from "#app/actions/application/navigation.ts";
import { getThemeProperty, useTheme } from "#app/du-do/index.ts";
import { useDispatch } from "#app/store/react.ts";

export const useLinkToAccounts = () => {
  const dispatch = useDispatch();
  const { theme } = useTheme();
  return { goToAccounts: () => dispatch(goToAccounts()), iconColor: getThemeProperty(theme, "color-white") };
};
