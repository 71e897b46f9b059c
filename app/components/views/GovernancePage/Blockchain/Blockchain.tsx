/*
 * Draws the consensus vote tab: a header, a warning about outdated VSPs, a name filter with a sort
 * menu, and the agenda cards. Agendas and hosts come from useBlockchain, while the typed text and
 * the sort direction are local state and are lost on unmount. Each render passes the agendas, text
 * and direction through filterAgendas, and a click on a card dispatches viewAgendaDetails with its
 * name.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { viewAgendaDetails } from "#app/actions/GovernanceActions.ts";
import { EyeFilterMenu, type FilterOption } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { ExternalButton, ExternalLink } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE, VOTING_DASHBOARD_MAINNET, VOTING_DASHBOARD_TESTNET } from "#app/constants/endpoints.ts";
import { ASC, DESC } from "#app/constants/quelmont.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { PageHeader } from "../PageHeader/PageHeader.tsx";
import { AgendaOverview } from "./AgendaOverview/AgendaOverview.tsx";
import styles from "./Blockchain.module.css";
import { filterAgendas } from "./filterAgendas.ts";
import { OutdatedVSPs } from "./OutdatedVSPs.tsx";
import { useBlockchain } from "./useBlockchain.ts";

type ListDirection = typeof ASC | typeof DESC;

/**
 * The incoming order counts as newest first: DESC leaves the list as it is, and ASC reverses it.
 */
const sortOptions: FilterOption<ListDirection>[] = [
  { key: DESC, value: DESC, label: <T id="agendas.sortby.newest" m="Newest" /> },
  { key: ASC, value: ASC, label: <T id="agendas.sortby.oldest" m="Oldest" /> },
];

/**
 * The link shows just the host name of the documentation site but opens the full path of the
 * voting guide.
 */
const BlockchainHeader = () => (
  <PageHeader
    title={<T id="votingPreferences.title" m="Consensus Changes" />}
    description={
      <T
        id="votingPreferences.description"
        m="Consensus changes refer to the on-chain governance aspect of Tavrel. This means deciding whether to adopt changes to the consensus rules of the network. Participation in voting requires (PoS) tickets. You can learn more about Consensus Rule Voting at {link}"
        values={{
          link: (
            <ExternalLink key="guide" href={`${DOCUMENTATION_SITE}/governance/consensus-rule-voting/overview/`}>
              {new URL(DOCUMENTATION_SITE).hostname}
            </ExternalLink>
          ),
        }}
      />
    }
    optionalButton={
      <ExternalButton href={VOTING_DASHBOARD_MAINNET} hrefTestNet={VOTING_DASHBOARD_TESTNET}>
        <T id="votingPreferences.dashboard" m="Go to Voting Dashboard" />
      </ExternalButton>
    }
  />
);

/** The agendas on which tickets vote, including past ones. */
export const Blockchain = () => {
  const dispatch = useDispatch();
  const { formatMessage } = useIntl();
  const { allAgendas, outdatedUsedVsps } = useBlockchain();
  // The selector returns a lookup function, so one subscription serves all cards, and each card
  // asks for its choice by agenda name.
  const choiceOf = useSelector(selectors.agendaChoice);
  // Kept exactly as typed, so the input doesn't swallow blanks while the user is typing;
  // filterAgendas trims the text for itself.
  const [filterByName, setFilterByName] = useState("");
  const [sortBy, setSortBy] = useState<ListDirection>(DESC);
  // Derived on each render instead of being stored, so it can't get out of step with the agendas,
  // the text or the direction.
  const agendas = filterAgendas(allAgendas, filterByName, sortBy === ASC);
  // With no cards to draw, the message depends on the input: typed text means that the search
  // found nothing, an empty field that there are no agendas at all.
  return (
    <>
      <BlockchainHeader />
      <OutdatedVSPs hosts={outdatedUsedVsps} />
      <div className={styles.filters}>
        <div className={styles.searchByNameInput}>
          <TextInput
            id="searchByNameInput"
            type="text"
            placeholder={formatMessage({
              id: "blockchain.filterByNamePlaceholder",
              defaultMessage: "Filter by Name",
            })}
            value={filterByName}
            onChange={({ target }) => setFilterByName(target.value)}
          />
        </div>
        <Tooltip content={<T id="agendas.sortby.tooltip" m="Sort By" />} contentClassName={styles.sortByTooltip}>
          <EyeFilterMenu
            type="sortBy"
            options={sortOptions}
            selected={sortBy}
            onChange={({ value }) => setSortBy(value)}
          />
        </Tooltip>
      </div>
      {agendas.map((agenda) => (
        <AgendaOverview
          key={agenda.name}
          agenda={agenda}
          selectedChoice={choiceOf(agenda.name)}
          viewAgendaDetailsHandler={(name) => dispatch(viewAgendaDetails(name))}
        />
      ))}
      {agendas.length === 0 && (
        <p>
          {filterByName ? (
            <T id="votingPreferences.noFoundAgenda" m="No agendas matched your search." />
          ) : (
            <T id="votingPreferences.noAgenda" m="There are currently no agendas for voting." />
          )}
        </p>
      )}
    </>
  );
};
