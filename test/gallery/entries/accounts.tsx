/*
 * Shows the account choosers on one sample store, which is made when the module loads and shared
 * by all of them. The spending choosers keep their selection in local state, while the receiving
 * one gets a fixed account.
 */
import { type ComponentType, useState } from "react";
import {
  AccountsSelect,
  type AccountsSelectProps,
  DetailedAccountsSelect,
  ReceiveAccountsSelect,
} from "#app/components/inputs/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { StoreProvider, useSelector } from "#app/store/react.ts";
import { Sample } from "#test/gallery/Sample.tsx";
import { sampleStore } from "#test/gallery/sampleWallet.ts";

type Props = AccountsSelectProps & { of?: ComponentType<AccountsSelectProps>; first?: number };

/**
 * The of prop is renamed because JSX needs a capitalized name for a component. The account and
 * onChange come after the spread, so the local state wins over passed props.
 */
const Kept = ({ of: Chooser = AccountsSelect, first = 0, ...props }: Props) => {
  // Needs the StoreProvider around it. The index counts visible accounts from zero: first={3}
  // starts with the fourth.
  const [account, setAccount] = useState(useSelector(selectors.visibleAccounts)[first]);
  return (
    <div style={{ flex: "1 1 30rem", minWidth: 0 }}>
      <Chooser accountsType="visible" {...props} account={account} onChange={setAccount} />
    </div>
  );
};

const store = sampleStore();

export const title = "Accounts";

export default () => (
  <StoreProvider store={store}>
    <Sample title="AccountsSelect" wide>
      <Kept showAccountsButton />
      <Kept first={3} selectWithBigFont />
      <Kept first={1} hideSpendable isDisabled />
    </Sample>
    <Sample title="DetailedAccountsSelect" wide>
      {[0, 1, 2].map((first) => (
        <Kept key={first} of={DetailedAccountsSelect} first={first} />
      ))}
    </Sample>
    <Sample title="ReceiveAccountsSelect" wide>
      <div style={{ width: 360 }}>
        <ReceiveAccountsSelect account={0} showAccountsButton />
      </div>
    </Sample>
  </StoreProvider>
);
