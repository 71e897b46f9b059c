/*
 * Draws the wallet's navigation from the list that useMenuLinks has already filtered for the
 * current wallet. The layout flags decide how many links are drawn, where the tooltips open and
 * which styles apply. The page's own link is marked by its position in that list.
 */
import { memo } from "react";
import { useIntl } from "react-intl";
import { Link } from "react-router";
import { MENU_LINKS_PER_ROW } from "#app/constants/quelmont.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import styles from "./MenuLinks.module.css";
import { useMenuLinks } from "./useMenuLinks.ts";

/** The links to the wallet's areas. They look like tabs, but lead to pages. */
export const MenuLinks = memo(() => {
  const { menuLinks, activeTabIndex, sidebarOnBottom, expandSideBar } = useMenuLinks();
  const layout = [expandSideBar && styles.expanded, sidebarOnBottom && styles.onBottom];
  // While the label can be read beside the icon the tooltip is disabled; at the lower edge it
  // stays enabled, even when the menu is expanded.
  const isLabelShown = expandSideBar && !sidebarOnBottom;
  // The cut has to start at the first link: activeTabIndex counts in the full list, so dropping
  // links from the front would mark the wrong one.
  const shown = sidebarOnBottom && !expandSideBar ? menuLinks.slice(0, MENU_LINKS_PER_ROW) : menuLinks;
  return (
    <nav
      aria-label={useIntl().formatMessage({ id: "sidebar.navigation", defaultMessage: "Wallet" })}
      className={classNames(styles.tabs, ...layout)}
    >
      {shown.map(({ path, link, icon, notifProp }, index) => (
        <Tooltip
          key={path}
          content={link}
          disabled={isLabelShown}
          placement={sidebarOnBottom ? "top" : "right"}
          className={styles.place}
          contentClassName={styles.tooltip}
        >
          <Link
            to={path}
            replace={false}
            aria-current={index === activeTabIndex ? "page" : undefined}
            className={classNames(styles.tab, ...layout, notifProp > 0 && styles.notificationIcon)}
          >
            <span className={styles.menuContent}>
              <span className={classNames(styles.icon, styles[`${icon}Icon`])} />
              <span className={styles.menuLinkLabel}>{link}</span>
            </span>
          </Link>
        </Tooltip>
      ))}
    </nav>
  );
});
