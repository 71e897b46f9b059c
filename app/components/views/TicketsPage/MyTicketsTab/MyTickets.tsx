import { Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";

export const MyTickets = () => (
  <Subtitle
    title={<T id="mytickets.subtitle" m="My Tickets" />}
    docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#historic-tickets`}
  />
);
