/*
 * The header and body of the history tab. The header shows the total balance from the store; the
 * body shows the history only while a wallet service exists, and an error screen otherwise.
 */
import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import { DescriptionHeader } from "#app/components/layout/index.ts";
import { BalanceDisplay } from "#app/components/shared/index.ts";
import { useService } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { HistoryPage } from "./HistoryPage/HistoryPage.tsx";

export const HistoryTabHeader = () => {
  const totalBalance = useSelector(selectors.totalBalance);
  return (
    <DescriptionHeader
      description={
        <T
          id="transactions.description.history"
          m="Total Balance: {totalBalance}"
          values={{ totalBalance: <BalanceDisplay key="balance" amount={totalBalance} /> }}
        />
      }
    />
  );
};

export const HistoryTab = () => {
  const { walletService } = useService();
  // Without a service `HistoryPage` is not mounted, so none of its hooks run and nothing is
  // requested.
  return walletService ? <HistoryPage /> : <ErrorScreen />;
};
