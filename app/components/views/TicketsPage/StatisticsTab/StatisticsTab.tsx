/*
 * Starts the calculation of the ticket statistics when the store has none, then shows the view
 * whose path matches the address. The effect asks through useStatistics, and the changes in the
 * store render the tab again: first the loading indicator, then the links and a page. The bare tab
 * path redirects to the stake rewards once there are figures. The pages take no props and read the
 * same store by themselves.
 */
import { type ComponentType, type ReactNode, useEffect, useRef } from "react";
import { useIntl } from "react-intl";
import { Link, Navigate, useLocation } from "react-router";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { NoStats, TavrelLoading } from "#app/components/indicators/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { StakeRewardsChartPage } from "./charts/StakeRewards.tsx";
import { VoteTimeChartPage } from "./charts/VoteTime.tsx";
import { Heatmap } from "./Heatmap/Heatmap.tsx";
import { useStatistics } from "./hooks/useStatistics.ts";
import styles from "./StatisticsTab.module.css";

const TAB_PATH = "/tickets/statistics";

/**
 * path is the full address, since it is both the link's target and what pathname is compared with.
 */
type View = { path: string; name: { id: string; defaultMessage: string }; icon?: string; page: ComponentType };

const views: readonly View[] = [
  {
    path: `${TAB_PATH}/stakerewards`,
    name: { id: "mytickets.statistics.stakerewards.link", defaultMessage: "Stake Rewards" },
    icon: styles.stakerewards,
    page: StakeRewardsChartPage,
  },
  {
    path: `${TAB_PATH}/voteTime`,
    name: { id: "mytickets.statistics.votetime.link", defaultMessage: "Vote Time" },
    icon: styles.voteTime,
    page: VoteTimeChartPage,
  },
  {
    path: `${TAB_PATH}/heatmap`,
    name: { id: "mytickets.statistics.heatmap.link", defaultMessage: "Heatmap" },
    icon: styles.heatmapIcon,
    page: Heatmap,
  },
];

/**
 * The links hold no text, only an icon, so the aria-label is their name. current must be an object
 * from views, because it is compared by identity.
 */
const ViewLinks = ({ current }: { current?: View }) => {
  const { formatMessage } = useIntl();
  return (
    <nav className={styles.myTicketsStatsLinks} aria-label={formatMessage(subtitle)}>
      {views.map((view) => (
        <Tooltip key={view.path} content={formatMessage(view.name)} contentClassName={styles.myTicketsTooltip}>
          <Link
            to={view.path}
            aria-label={formatMessage(view.name)}
            aria-current={view === current ? "page" : undefined}
            className={classNames(view.icon, view === current && styles.myTicketsActiveChartLink)}
          />
        </Tooltip>
      ))}
    </nav>
  );
};

/**
 * ViewLinks reads this only when it renders, by which time the module has been evaluated.
 */
const subtitle = { id: "statistics.subtitle", defaultMessage: "Statistics" };

/** Statistics about the wallet's tickets. They are calculated once a day while the wallet is open. */
export const StatisticsTab = () => {
  const { formatMessage } = useIntl();
  const { hasTickets, hasStats, voteTimeStats, getMyTicketsStatsRequest, getMyTicketsStats } = useStatistics();
  const { pathname } = useLocation();
  const isQueried = useRef(false);
  // Without a dependency list this runs after each render, so the guards decide. When a
  // calculation fails, voteTimeStats stays empty and no request is running; the ref alone then
  // prevents an endless retry. Figures that arrive reset it, so a new calculation starts if they
  // are later cleared.
  useEffect(() => {
    if (voteTimeStats) isQueried.current = false;
    if (voteTimeStats || getMyTicketsStatsRequest || !hasTickets || isQueried.current) return;
    // after a failure, the next attempt is made when the user opens the tab again
    isQueried.current = true;
    runInBackground(getMyTicketsStats());
  });

  if (!hasTickets) return <NoStats />;
  const current = views.find(({ path }) => path === pathname);
  // The request is checked first, so a page is hidden while its figures are being worked out.
  // replace keeps the bare path out of the history, where going back to it would only redirect
  // again.
  const content = (): ReactNode => {
    if (getMyTicketsStatsRequest) return <TavrelLoading className={styles.newLogoAnimation} />;
    if (current) return <current.page />;
    return hasStats && pathname === TAB_PATH && <Navigate to={`${TAB_PATH}/stakerewards`} replace />;
  };
  return (
    <>
      <Subtitle
        title={formatMessage(subtitle)}
        className={styles.subtitle}
        docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#statistics`}
      >
        {hasStats && <ViewLinks current={current} />}
      </Subtitle>
      <div className={classNames(styles.charts, styles.isRow)}>{content()}</div>
    </>
  );
};
