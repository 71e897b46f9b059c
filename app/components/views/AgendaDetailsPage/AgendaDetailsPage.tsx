/*
 * Frames the details of one agenda with the governance title, icon and description. The header
 * reuses the description of the governance page's tabs, so a change to that text shows in both
 * places.
 */
import { StandaloneHeader, StandalonePage } from "#app/components/layout/index.ts";
import { GOVERNANCE_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { GovernanceDescription } from "../GovernancePage/TabHeader/TabHeader.tsx";
import { AgendaDetails } from "./AgendaDetails.tsx";

const Header = () => (
  <StandaloneHeader
    title={<T id="agendas.details.title" m="Governance" />}
    iconType={GOVERNANCE_ICON}
    description={<GovernanceDescription />}
  />
);

/** One agenda, and the wallet's choice for it. */
export const AgendaDetailsPage = () => (
  <StandalonePage header={<Header />}>
    <AgendaDetails />
  </StandalonePage>
);
