import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import { AccountsList } from "./AccountsList/AccountsList.tsx";
import { useAccounts } from "./useAccounts.ts";

export const Accounts = () => {
  const { walletService, ...accounts } = useAccounts();
  return walletService ? <AccountsList {...accounts} /> : <ErrorScreen />;
};
