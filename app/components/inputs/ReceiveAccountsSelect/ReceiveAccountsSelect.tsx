import { AccountsSelect, type AccountsSelectProps } from "../AccountsSelect/AccountsSelect.tsx";
import { useReceiveAccountsSelect } from "./useReceiveAccountsSelect.ts";

type Props = Omit<AccountsSelectProps, "account" | "accountsType"> & {
  /** The number of the account to which the displayed address has to belong. */
  account?: number | null;
};

/** Selects the receiving account. A choice requests an address of the account, which is shown when it arrives. */
export const ReceiveAccountsSelect = ({ account, onChange, ...props }: Props) => {
  const { nextAddressAccount, askNextAddress } = useReceiveAccountsSelect(account);
  return (
    <AccountsSelect
      accountsType="visible"
      {...props}
      account={nextAddressAccount}
      onChange={(option) => {
        askNextAddress(option.value);
        onChange?.(option);
      }}
    />
  );
};
