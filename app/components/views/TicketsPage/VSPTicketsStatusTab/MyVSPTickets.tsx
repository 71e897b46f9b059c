import { Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";

export const MyVSPTickets = () => (
  <Subtitle
    title={<T id="vsp.mytickets.subtitle" m="Live Tickets" />}
    docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#tickets-status`}
  />
);
