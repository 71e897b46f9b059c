/*
 * Draws the page's header with the wallet's voting power; the number is left out while it is
 * undefined, but a count of 0 is shown.
 */
import { StandaloneHeader } from "#app/components/layout/index.ts";
import { GOVERNANCE_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Header.module.css";

export const Header = ({ eligibleTicketCount }: { eligibleTicketCount?: number }) => (
  <StandaloneHeader
    title={<T id="proposal.details.title" m="Governance" />}
    iconType={GOVERNANCE_ICON}
    description={
      <>
        <T id="proposal.details.description" m="Your voting power: " />
        {eligibleTicketCount !== undefined && <span className={styles.tickets}>{eligibleTicketCount}</span>}
      </>
    }
  />
);
