/*
 * Builds the governance page from three tabs under a shared title, and leaves the choice of the
 * tab to TabbedPage, which gets a path and a content component for each. The page itself reads
 * only the theme, which it hands to the proposals tab as a prop; the other two tabs get no props.
 */
import { type PageTab, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { GOVERNANCE_ICON } from "#app/constants/quelmont.ts";
import { DEFAULT_DARK_THEME_NAME, useTheme } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { Blockchain } from "./Blockchain/Blockchain.tsx";
import { ListLink } from "./ListLink/ListLink.tsx";
import { ProposalsTab } from "./Proposals/ProposalsTab.tsx";
import { TabHeader } from "./TabHeader/TabHeader.tsx";
import { TreasurySpendingTab } from "./TreasurySpendingTab/TreasurySpendingTab.tsx";

const PageHeader = () => (
  <TitleHeader
    iconType={GOVERNANCE_ICON}
    title={<T id="governance.title" m="Governance" />}
    docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#governance`}
  />
);

/**
 * A component of its own, because the count comes from a hook and tabsWith is a plain function. A
 * changed count redraws the label without the page having to subscribe to it.
 */
const ConsensusChangesLabel = () => (
  <ListLink count={useSelector(selectors.newNotYetVotedAgendasCount)}>
    <T id="governance.tab.consensusChanges" m="Consensus Changes" />
  </ListLink>
);

const tabsWith = (isDarkTheme: boolean): PageTab[] => [
  {
    path: "/governance/proposals",
    content: ProposalsTab,
    props: { isDarkTheme },
    header: TabHeader,
    label: <T id="governance.tab.proposals" m="Proposals" />,
  },
  { path: "/governance/blockchain", content: Blockchain, header: TabHeader, label: <ConsensusChangesLabel /> },
  {
    path: "/governance/treasury",
    content: TreasurySpendingTab,
    header: TabHeader,
    label: <T id="governance.tab.treasurySpending" m="Treasury Spending" />,
  },
];

/** Everything on which ticket holders vote: proposals, agendas and treasury spending. */
export const GovernancePage = () => {
  // tabs have a separate theme
  const isDarkTheme = useTheme().themeName === DEFAULT_DARK_THEME_NAME;
  // The tabs are built anew on each render, so a change of theme reaches the proposals tab through
  // its props.
  return <TabbedPage isColumn header={<PageHeader />} tabs={tabsWith(isDarkTheme)} />;
};
