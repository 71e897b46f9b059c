import type { AccountBalance } from "#app/constants/records.ts";
import { usePrevious } from "#app/hooks/index.ts";
import type { useAccounts } from "../useAccounts.ts";
import { AccountsDetails } from "./AccountDetails/AccountDetails.tsx";
import { AccountRowContent } from "./AccountRowContent/AccountRowContent.tsx";
import { RenameAccount } from "./RenameAccount/RenameAccount.tsx";
import { useAccountRow } from "./useAccountRow.ts";

type Page = ReturnType<typeof useAccounts>;

type Props = Pick<
  Page,
  "mixedAccount" | "changeAccount" | "dexAccount" | "hasTickets" | "accountExtendedKey" | "onGetAccountExtendedKey"
> & {
  account: AccountBalance;
  renameAccount: Page["onRenameAccount"];
  hideAccount: Page["onHideAccount"];
  showAccount: Page["onShowAccount"];
};

export const AccountRow = ({
  account,
  mixedAccount,
  changeAccount,
  dexAccount,
  hasTickets,
  accountExtendedKey,
  renameAccount,
  hideAccount,
  showAccount,
  onGetAccountExtendedKey,
}: Props) => {
  const row = useAccountRow(account, renameAccount, showAccount, hideAccount, onGetAccountExtendedKey);
  const wasRenaming = usePrevious(row.isShowingRenameAccount);
  return (
    <AccountRowContent {...{ account, mixedAccount, changeAccount, hasTickets, ...row }}>
      {row.isShowingRenameAccount ? (
        <RenameAccount {...row} renameAccount={row.renameAccountCallback} />
      ) : (
        <AccountsDetails
          {...{ account, dexAccount, accountExtendedKey, wasRenaming, ...row }}
          hideAccount={row.hideAccountCallback}
          showAccount={row.showAccountCallback}
        />
      )}
    </AccountRowContent>
  );
};
