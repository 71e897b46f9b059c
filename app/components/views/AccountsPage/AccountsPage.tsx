/*
 * Puts the accounts list under a header that gets its state and its action from a single hook
 * call, so the header needs no store access.
 */
import { StandalonePage } from "#app/components/layout/index.ts";
import { Accounts } from "./Accounts/Accounts.tsx";
import styles from "./AccountsPage.module.css";
import { AccountsPageHeader } from "./AccountsPageHeader.tsx";
import { useAccountsPage } from "./useAccountsPage.ts";

export const AccountsPage = () => (
  <StandalonePage
    header={
      <div className={styles.header}>
        <AccountsPageHeader {...useAccountsPage()} />
      </div>
    }
  >
    <Accounts />
  </StandalonePage>
);
