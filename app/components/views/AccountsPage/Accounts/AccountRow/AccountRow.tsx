/*
 * Joins the state of one account's row to its display. `useAccountRow` supplies the state and the
 * callbacks, already bound to the account's number; they are spread into the frame with the
 * heading and into its content. The content is either the form for renaming or the details, never
 * both.
 */
import type { AccountBalance } from "#app/constants/records.ts";
import { usePrevious } from "#app/hooks/index.ts";
import type { ExtendedKey } from "#app/reducers/control.ts";
import { AccountsDetails } from "./AccountDetails/AccountDetails.tsx";
import { AccountRowContent } from "./AccountRowContent/AccountRowContent.tsx";
import { RenameAccount } from "./RenameAccount/RenameAccount.tsx";
import { useAccountRow } from "./useAccountRow.ts";

type ForAccount = (accountNumber: number) => unknown;

type Props = {
  account: AccountBalance;
  /**
   * Null or undefined matches no account.
   */
  mixedAccount?: number | null;
  changeAccount?: number | null;
  /** The account from which the exchange client pays. */
  dexAccount?: string | null;
  hasTickets: boolean;
  /** The key that was loaded last, of any account. */
  accountExtendedKey?: ExtendedKey;
  renameAccount: (accountNumber: number, newName: string) => unknown;
  hideAccount: ForAccount;
  showAccount: ForAccount;
  onGetAccountExtendedKey: ForAccount;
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
  // The order counts: show comes before hide, and as both have the same type, the compiler would
  // not notice if they were swapped.
  const row = useAccountRow(account, renameAccount, showAccount, hideAccount, onGetAccountExtendedKey);
  // True when the form has just closed. The details are mounted at that moment, which is when
  // `autoFocus` works.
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
