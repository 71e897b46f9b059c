/*
 * Lists the accounts below a subtitle with the wallet's name. The data and commands come from
 * `useAccounts`; what is the same for all rows is passed on in one piece.
 */
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { AccountRow } from "../AccountRow/AccountRow.tsx";
import { SubtitleInfoIcon } from "../SubtitleInfoIcon/SubtitleInfoIcon.tsx";
import { SubtitleWalletName } from "../SubtitleWalletName/SubtitleWalletName.tsx";
import styles from "./AccountsList.module.css";
import { useAccounts } from "./useAccounts.ts";

export const AccountsList = () => {
  // `shared` must contain only props of `AccountRow`, since it is spread into each row.
  const { accounts, isLoading, walletName, onRenameAccount, onHideAccount, onShowAccount, ...shared } = useAccounts();
  // Replaces the whole list, so the rows are unmounted and start afterwards with their details
  // closed.
  if (isLoading) return <TavrelLoading />;
  return (
    <>
      <Subtitle className={styles.subtitle} title={<SubtitleWalletName walletName={walletName} />}>
        <SubtitleInfoIcon />
      </Subtitle>
      <div className={styles.contentNest}>
        {accounts.map((account) => (
          <AccountRow
            key={account.accountName}
            account={account}
            renameAccount={onRenameAccount}
            hideAccount={onHideAccount}
            showAccount={onShowAccount}
            {...shared}
          />
        ))}
      </div>
    </>
  );
};
