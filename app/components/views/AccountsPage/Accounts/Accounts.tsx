/*
 * Shows the accounts once the wallet service exists, and an error screen until then.
 */
import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import { useService } from "#app/hooks/index.ts";
import { AccountsList } from "./AccountsList/AccountsList.tsx";

export const Accounts = () => {
  const { walletService } = useService();
  return walletService ? <AccountsList /> : <ErrorScreen />;
};
