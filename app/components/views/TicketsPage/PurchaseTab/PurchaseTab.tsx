import { Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";

export const PurchaseTab = () => (
  <Subtitle
    title={<T id="purchase.subtitle" m="Purchase Tickets" />}
    docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#purchase-tickets`}
  />
);
