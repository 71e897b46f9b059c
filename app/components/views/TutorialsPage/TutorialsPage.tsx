/*
 * Connects the path of each tutorial to a title and a list of pages. The lists are built once,
 * when the module loads, and hold functions that PagedTutorial calls with its pager; their order
 * is the reading order.
 */
import { Route } from "react-router";
import { StandalonePage } from "#app/components/layout/index.ts";
import { StaticSwitch } from "#app/components/shared/StaticSwitch/index.ts";
import { T } from "#app/i18n/T.tsx";
import { PagedTutorial } from "./PagedTutorial/PagedTutorial.tsx";
import { MakeStandardPage } from "./StandardPage/MakeStandardPage.tsx";
import styles from "./TutorialsPage.module.css";

/**
 * Both pages show the same picture, and only the document changes.
 */
const stakingPages = [
  MakeStandardPage("staking01", "StakingTutorialPage01"),
  MakeStandardPage("staking01", "StakingTutorialPage02"),
];

/**
 * With six entries, Finish replaces Next at index 5.
 */
const lifecyclePages = [
  MakeStandardPage("lifecycle01", "TicketLifecycleTutorialPage01"),
  MakeStandardPage("lifecycle02", "TicketLifecycleTutorialPage02"),
  MakeStandardPage("lifecycle03", "TicketLifecycleTutorialPage03"),
  MakeStandardPage("lifecycle04", "TicketLifecycleTutorialPage04"),
  MakeStandardPage("lifecycle05", "TicketLifecycleTutorialPage05"),
  MakeStandardPage("lifecycle06", "TicketLifecycleTutorialPage06"),
];

/**
 * As a component type of its own, it starts at the first page when it replaces the other tutorial.
 */
const Staking = () => <PagedTutorial title={<T id="tutorial.staking.title" m="Staking" />} pages={stakingPages} />;

const TicketLifecycle = () => (
  <PagedTutorial title={<T id="tutorial.ticketLifecycle.title" m="Ticket Lifecycle" />} pages={lifecyclePages} />
);

/** The longer tutorials for users with an open wallet. */
export const TutorialsPage = () => (
  <StandalonePage className={styles.walletTutorial}>
    <StaticSwitch className={styles.content}>
      <Route path="ticketLifecycle" element={<TicketLifecycle />} />
      <Route path="staking" element={<Staking />} />
    </StaticSwitch>
  </StandalonePage>
);
