import { useState } from "react";
import { useTheming } from "#app/hooks/useTheming.ts";
import * as selectors from "#app/selectors/index.ts";
import { push } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import type { PageTab } from "./TabbedPage.tsx";

/** All indexes count only the visible tabs. */
export const useTabbedPage = (tabs: readonly PageTab[]) => {
  const dispatch = useDispatch();
  const { pathname } = useSelector(selectors.location);
  const { uiAnimations } = useTheming();
  const [selected, setSelected] = useState(0);

  const shownTabs = tabs.filter(({ disabled }) => !disabled);
  const located = shownTabs.findIndex(({ path }) => path === pathname);
  // for a route without its own tab, such as a detail page, the previous tab stays active
  if (located !== -1 && located !== selected) setSelected(located);

  const selectTab = (index: number) => {
    setSelected(index);
    const path = shownTabs[index]?.path;
    if (path) dispatch(push(path));
  };
  const activeTabIndex = Math.min(located === -1 ? selected : located, shownTabs.length - 1);
  return { shownTabs, activeTabIndex, selectTab, uiAnimations };
};
