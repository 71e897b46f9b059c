import { Children, type FC, isValidElement, type ReactElement, type ReactNode, useState } from "react";
import { Tabs as Strips, Tab as StripTab, TabList, TabPanel } from "react-aria-components/Tabs";
import { useIntl } from "react-intl";
import { classNames } from "./classNames.ts";
import styles from "./Tabs.module.css";

export type TabProps = { label: ReactNode; className?: string; children?: ReactNode };

/** One tab of `Tabs`, which renders it: its label in the tab strip, its children while it is active. */
export const Tab: FC<TabProps> = () => null;

export type TabsProps = {
  /** The index among the rendered tabs: a false child doesn't count. */
  activeTabIndex: number;
  onSelectTab: (index: number) => void;
  mode?: "horizontal" | "vertical";
  contentAnimation?: "slide" | "none";
  /** Of the strip. */
  className?: string;
  contentClassName?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
  children?: ReactNode;
};

const isTab = (child: ReactNode): child is ReactElement<TabProps> => isValidElement(child);

/** The side from which the new content slides in: that of its label. */
const useSide = (index: number) => {
  const [last, setLast] = useState({ index, side: "" });
  if (last.index !== index) setLast({ index, side: index > last.index ? "right" : "left" });
  return last.side;
};

export const Tabs = ({
  activeTabIndex,
  onSelectTab,
  mode = "horizontal",
  contentAnimation = "none",
  className,
  contentClassName,
  children,
  ...labels
}: TabsProps) => {
  const tabs = Children.toArray(children).filter(isTab);
  const active = tabs[activeTabIndex];
  const side = useSide(activeTabIndex);
  const { formatMessage } = useIntl();
  return (
    <Strips
      className={classNames(styles.tabs, styles[mode])}
      orientation={mode}
      keyboardActivation="manual"
      selectedKey={activeTabIndex}
      onSelectionChange={(index) => index !== activeTabIndex && onSelectTab(Number(index))}
    >
      <TabList
        className={classNames(styles.strip, className)}
        aria-label={formatMessage({ id: "controls.tabs", defaultMessage: "Tabs" })}
        {...labels}
      >
        {tabs.map(({ key, props }, index) => (
          <StripTab key={key} id={index} className={classNames(styles.tab, props.className)}>
            {props.label}
          </StripTab>
        ))}
      </TabList>
      {active && (
        <TabPanel
          key={active.key}
          id={activeTabIndex}
          className={classNames(styles.content, contentClassName)}
          data-from={contentAnimation === "slide" ? side : undefined}
        >
          {active.props.children}
        </TabPanel>
      )}
    </Strips>
  );
};
