import { isEqual } from "es-toolkit";
import { useEffect, useEffectEvent, useRef } from "react";
import { useIntl } from "react-intl";
import type { AccountOption } from "#app/selectors/accounts.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export type AccountChoice = {
  account?: AccountOption;
  /** The default depends on whether the wallet has a mixed account. */
  accountsType?: "spending" | "visible";
  /** Numbers of accounts that are left out. */
  filterAccounts?: readonly number[];
  onChange?: (account: AccountOption) => void;
};

/** Keeps the same list object as long as its content is the same. */
const useContent = <T>(list: T): T => {
  const kept = useRef(list);
  if (!isEqual(kept.current, list)) kept.current = list;
  return kept.current;
};

export const useAccountsSelect = ({ account, accountsType, filterAccounts, onChange }: AccountChoice) => {
  const { formatMessage } = useIntl();
  const spending = useSelector(selectors.spendingAccounts);
  const visible = useSelector(selectors.visibleAccounts);
  const hasMixedAccount = Boolean(useSelector(selectors.getMixedAccount));
  const isVisible = accountsType ? accountsType === "visible" : hasMixedAccount;
  const accounts = useContent((isVisible ? visible : spending).filter(({ value }) => !filterAccounts?.includes(value)));
  const offered = accounts.find(({ value }) => value === account?.value);

  const replaceMissing = useEffectEvent(() => {
    if (account && !offered && accounts[0]) onChange?.(accounts[0]);
  });
  const checked = useRef(accounts);
  useEffect(() => {
    if (checked.current === accounts) return;
    checked.current = accounts;
    replaceMissing();
  }, [accounts]);

  return {
    /** The record from the list, which has the newest balance. */
    account: offered ?? account,
    accounts,
    placeholder: formatMessage({ id: "accountsSelect.placeholder", defaultMessage: "Select account" }),
  };
};
