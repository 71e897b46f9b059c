import {
  type ComponentType,
  cloneElement,
  createElement,
  isValidElement,
  type ReactElement,
  type ReactNode,
} from "react";
import { classNames, Tab, Tabs, type Theme } from "#app/du-do/index.ts";
import { DefaultThemesWithCustomTabsProvider } from "../DefaultThemesWithCustomTabsProvider/DefaultThemesWithCustomTabsProvider.tsx";
import styles from "./TabbedPage.module.css";
import { useTabbedPage } from "./useTabbedPage.ts";

export type PageTab = {
  label: ReactNode;
  content: ReactElement | ComponentType<never>;
  /** The route of this tab; without one, choosing the tab does not navigate. */
  path?: string;
  /** Rendered below the page's header while this tab is active. */
  header?: ComponentType;
  props?: object;
  /** Hides the tab. */
  disabled?: boolean;
  key?: string;
};

type Props = {
  tabs: readonly PageTab[];
  header: ReactElement;
  headerClassName?: string;
  tabsClassName?: string;
  tabContentClassName?: string;
  /** In a narrow window all tabs are centred in one column, below their title. */
  isColumn?: boolean;
  /** Theme keys for the tabs. */
  themes?: Theme;
};

const contentOf = ({ content, props }: PageTab) =>
  isValidElement(content) ? cloneElement(content, props) : createElement(content as ComponentType<object>, props);

/** A page whose tabs are synchronised with the route. */
export const TabbedPage = ({
  tabs,
  header,
  headerClassName,
  tabsClassName,
  tabContentClassName,
  isColumn,
  themes,
}: Props) => {
  const { shownTabs, activeTabIndex, selectTab, uiAnimations } = useTabbedPage(tabs);
  const TabHeader = shownTabs[activeTabIndex]?.header;
  return (
    <div className={classNames(styles.wrapper, isColumn && styles.column)}>
      <div className={classNames(styles.tabbedPageHeader, headerClassName)}>
        {header}
        {TabHeader && <TabHeader />}
      </div>
      <div className={styles.tabbedPageBody}>
        <DefaultThemesWithCustomTabsProvider themes={themes}>
          <Tabs
            activeTabIndex={activeTabIndex}
            onSelectTab={selectTab}
            className={classNames(styles.tabs, tabsClassName)}
            contentClassName={classNames(styles.tabContent, tabContentClassName)}
            contentAnimation={uiAnimations ? "slide" : "none"}
          >
            {shownTabs.map((tab) => (
              <Tab key={tab.key ?? tab.path} label={tab.label}>
                <div className={styles.tabContentContainer}>{contentOf(tab)}</div>
              </Tab>
            ))}
          </Tabs>
        </DefaultThemesWithCustomTabsProvider>
      </div>
    </div>
  );
};
