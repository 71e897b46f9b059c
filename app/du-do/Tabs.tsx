import {
  Children,
  type FC,
  isValidElement,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from "react";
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

/** Scrolls a strip that is narrower than its tabs to the active one, also when the window is resized. */
const useActiveTabInView = (strip: RefObject<HTMLElement | null>, activeTabIndex: number) => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the active tab depends on the index
  useEffect(() => {
    const element = strip.current;
    if (!element) return;
    // also called once at the beginning
    const resized = new ResizeObserver(() => {
      const active = element.querySelector("[aria-selected=true]");
      if (!active) return;
      const [visible, tab] = [element.getBoundingClientRect(), active.getBoundingClientRect()];
      element.scrollLeft += tab.left + tab.width / 2 - (visible.left + visible.width / 2);
    });
    resized.observe(element);
    return () => resized.disconnect();
  }, [strip, activeTabIndex]);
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
  const strip = useRef<HTMLDivElement>(null);
  useActiveTabInView(strip, activeTabIndex);
  return (
    <Strips
      className={classNames(styles.tabs, styles[mode])}
      orientation={mode}
      keyboardActivation="manual"
      selectedKey={activeTabIndex}
      onSelectionChange={(index) => index !== activeTabIndex && onSelectTab(Number(index))}
    >
      <TabList
        ref={strip}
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
