import { AccountsSelect, type AccountsSelectProps } from "../AccountsSelect/AccountsSelect.tsx";
import { useReceiveAccountsSelect } from "./useReceiveAccountsSelect.ts";

type Props = Omit<AccountsSelectProps, "account" | "accountsType"> & {
  /** Its number: the address shown is to belong to it. */
  account?: number | null;
};

/** The account that receives. Choosing one asks the wallet for an address of it, and shows it once there is one. */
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
