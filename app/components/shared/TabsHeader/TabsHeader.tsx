/*
 * Turns a list of tab descriptions into `Tabs` with this component's styles. The parent holds the
 * selection: choosing a tab calls `setActiveTabIndex`, and the active style moves once a new
 * `activeTabIndex` is passed back.
 */
import type { ReactNode } from "react";
import { classNames, Tab, Tabs } from "#app/du-do/index.ts";
import styles from "./TabsHeader.module.css";

type HeaderTab = {
  label: ReactNode;
  /** A class of the caller that sets the icon. */
  icon?: string;
  /**
   * The caller creates this element for every tab, including inactive ones.
   */
  component: ReactNode;
};

type Props = {
  /**
   * The position is both the React key and the selection, so with three tabs the indexes are 0 to
   * 2, and reordering them would mix up their state.
   */
  tabs: readonly HeaderTab[];
  activeTabIndex: number;
  setActiveTabIndex: (index: number) => void;
  className?: string;
  contentClassName?: string;
  /**
   * Goes on the element around `Tabs`, while `className` goes to `Tabs` itself.
   */
  wrapperClassName?: string;
};

/** Small tabs in the corner of the content that they switch. */
export const TabsHeader = (props: Props) => {
  const { tabs, activeTabIndex, setActiveTabIndex, className, contentClassName, wrapperClassName } = props;
  return (
    <div className={styles.tabsContainer}>
      <div className={classNames(styles.tabsWrapper, wrapperClassName)}>
        <Tabs
          activeTabIndex={activeTabIndex}
          onSelectTab={setActiveTabIndex}
          contentClassName={contentClassName}
          className={classNames(styles.tabs, className)}
        >
          {tabs.map(({ label, icon, component }, index) => (
            <Tab
              // biome-ignore lint/suspicious/noArrayIndexKey: tabs are never reordered
              key={index}
              label={label}
              className={classNames(styles.tab, icon, index === activeTabIndex && styles.active)}
            >
              {component}
            </Tab>
          ))}
        </Tabs>
      </div>
    </div>
  );
};
