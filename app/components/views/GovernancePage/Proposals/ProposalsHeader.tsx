/*
 * Fills the shared PageHeader for the proposals tab: a title with a refresh button, a description
 * that links to the proposal site, and a button for creating a proposal. The network decides which
 * site is meant, and both links get the same isTestnet flag.
 */
import { compareInventory } from "#app/actions/GovernanceActions.ts";
import { CivaraLink } from "#app/components/shared/index.ts";
import { PROPOSAL_SITE_MAINNET, PROPOSAL_SITE_TESTNET } from "#app/constants/endpoints.ts";
import { Button, ButtonIcon, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { PageHeader } from "../PageHeader/PageHeader.tsx";
import styles from "./ProposalsTab.module.css";

export const ProposalsHeader = () => {
  // Needed for the refresh button, which dispatches compareInventory and leaves its result to the
  // store; nothing here shows progress.
  const dispatch = useDispatch();
  const isTestnet = useSelector(selectors.isTestNet);
  // Used just for the host name in the description. The links get their target from CivaraLink, so
  // the choice made here must agree with the flag passed there.
  const site = new URL(isTestnet ? PROPOSAL_SITE_TESTNET : PROPOSAL_SITE_MAINNET);
  return (
    <PageHeader
      title={
        <>
          <T id="proposals.community.title" m="Proposals" />
          <Tooltip
            content={<T id="proposals.community.refreshProposals" m="Refresh Proposals" />}
            placement="right"
            contentClassName={styles.refreshProposalsTooltipContent}
          >
            <ButtonIcon type="refresh" onClick={() => dispatch(compareInventory())} />
          </Tooltip>
        </>
      }
      description={
        <T
          id="proposals.community.descr"
          m="Voting on community proposals allows you to have a say on how the project treasury is spent. Participation in voting requires (PoS) tickets. Proposal creation, discussions and other features are available at {label}"
          values={{
            label: (
              <CivaraLink key="site" isTestnet={isTestnet} className={styles.proposalsLink}>
                {site.hostname}
              </CivaraLink>
            ),
          }}
        />
      }
      optionalButton={
        <CivaraLink path="/record/new" isTestnet={isTestnet} CustomComponent={Button}>
          <T id="proposals.community.createLink" m="Create a Proposal" />
        </CivaraLink>
      }
    />
  );
};
