import { StandalonePage } from "#app/components/layout/index.ts";
import { Accounts } from "./Accounts/Accounts.tsx";
import { AccountsPageHeader } from "./AccountsPageHeader.tsx";
import { useAccountsPage } from "./useAccountsPage.ts";

export const AccountsPage = () => (
  <StandalonePage header={<AccountsPageHeader {...useAccountsPage()} />}>
    <Accounts />
  </StandalonePage>
);
