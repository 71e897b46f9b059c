import { Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";

export const StatisticsTab = () => (
  <Subtitle
    title={<T id="statistics.subtitle" m="Statistics" />}
    docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#statistics`}
  />
);
