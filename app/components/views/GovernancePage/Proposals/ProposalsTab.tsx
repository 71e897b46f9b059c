/*
 * Builds the tabbed page of proposals, with one route for each stage. The tab contents take the
 * theme as a prop, so the tab list is built from it on each render, while the labels read their
 * own counts from the store. When Civara is disabled, a replacement screen is drawn instead of the
 * tabs. Leaving the screen stores the access time in both cases.
 */
import { setLastCivaraAccessTime } from "#app/actions/WalletLoaderActions.ts";
import { type PageTab, TabbedPage } from "#app/components/layout/index.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { ListLink } from "../ListLink/ListLink.tsx";
import { CivaraDisabled } from "./CivaraDisabled.tsx";
import { FinishedProposals } from "./FinishedProposals.tsx";
import { ProposalsHeader } from "./ProposalsHeader.tsx";
import { ProposalsList } from "./ProposalsList/ProposalsList.tsx";
import styles from "./ProposalsTab.module.css";

/**
 * A component and not a plain element, because the count is read with a hook. It updates without a
 * render of the whole tab page.
 */
const PreVoteLabel = () => (
  <ListLink count={useSelector(selectors.newPreVoteProposalsCount)}>
    <T id="proposals.statusLinks.preVote" m="In Discussion" />
  </ListLink>
);

/**
 * Counts new proposals under vote, separately from those still in discussion.
 */
const ActiveVoteLabel = () => (
  <ListLink count={useSelector(selectors.newActiveVoteProposalsCount)}>
    <T id="proposals.statusLinks.underVote" m="Voting" />
  </ListLink>
);

/**
 * The voted stage has its own component, as the other three tabs differ only in the stage they
 * pass to the list.
 */
const tabsWith = (isDarkTheme: boolean): PageTab[] => [
  {
    path: "/governance/proposals/prevote",
    label: <PreVoteLabel />,
    content: <ProposalsList stage="preVote" isDarkTheme={isDarkTheme} />,
  },
  {
    path: "/governance/proposals/activevote",
    label: <ActiveVoteLabel />,
    content: <ProposalsList stage="activeVote" isDarkTheme={isDarkTheme} />,
  },
  {
    path: "/governance/proposals/voted",
    label: <T id="proposals.statusLinks.voted" m="Finished Voting" />,
    content: <FinishedProposals isDarkTheme={isDarkTheme} />,
  },
  {
    path: "/governance/proposals/abandoned",
    label: <T id="proposals.statusLinks.abandoned" m="Abandoned" />,
    content: <ProposalsList stage="abandonedVote" isDarkTheme={isDarkTheme} />,
  },
];

/** The tabs for the stages have their own background. */
const themes = {
  "tab-text-color": "var(--modal-text)",
  "tab-default-background": "var(--tab-default-background-tabbedpage-proposals)",
  "tab-active-background": "var(--tab-active-background-tabbedpage-proposals)",
  "tab-default-color": "var(--tab-default-border-tabbedpage-proposals)",
  "tab-active-color": "var(--tab-active-border-tabbedpage-proposals)",
};

/**
 * The proposals of the Civara system by the stage of their vote. After leaving this tab, they are no longer marked as
 * new.
 */
export const ProposalsTab = ({ isDarkTheme }: { isDarkTheme: boolean }) => {
  const dispatch = useDispatch();
  const isCivaraEnabled = useSelector(selectors.civaraEnabled);
  // The effect itself does nothing on mount; it returns the dispatch as its cleanup, which runs on
  // unmount. Dispatching on mount instead would move the access time while the user is still
  // looking at the new proposals.
  useMountEffect(() => () => dispatch(setLastCivaraAccessTime()));
  // Must stay below the hooks, which React needs in the same order on every render.
  if (!isCivaraEnabled) return <CivaraDisabled />;
  return (
    <div className={styles.proposals}>
      <TabbedPage
        header={<ProposalsHeader />}
        tabs={tabsWith(isDarkTheme)}
        themes={themes}
        headerClassName={styles.tabsHeader}
        tabsClassName={styles.tabs}
        tabContentClassName={styles.tabContent}
      />
    </div>
  );
};
