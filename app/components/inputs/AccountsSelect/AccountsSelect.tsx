/*
 * Shows a list of accounts from the store with their names and spendable balances, and optionally
 * a link to the accounts page. The caller's account, list type and filter go to useAccountsSelect,
 * which returns the options and the record to display. A choice goes back through onChange, and
 * the caller has to pass the new account in again. The hook also calls onChange by itself when the
 * list changes and no longer has the selected account.
 */
import { Balance } from "#app/components/shared/Balance/index.ts";
import { classNames } from "#app/du-do/index.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { Select, type SelectProps } from "../Select/Select.tsx";
import styles from "./AccountsSelect.module.css";
import { LinkToAccounts } from "./LinkToAccounts/LinkToAccounts.tsx";
import { type AccountChoice, useAccountsSelect } from "./useAccountsSelect.ts";

/**
 * The omitted props are supplied or renamed here: the options come from the store, and onChange
 * gets an account, never null.
 */
export type AccountsSelectProps = AccountChoice &
  Omit<SelectProps<AccountOption>, "value" | "options" | "onChange" | "styles" | "className"> & {
    showAccountsButton?: boolean;
    /**
     * Affects only the default labels; a caller's own formatOptionLabel replaces them.
     */
    hideSpendable?: boolean;
    /**
     * Goes to the container, which also holds the link; selectClassName reaches the select itself.
     */
    className?: string;
    selectClassName?: string;
    customStyles?: SelectProps<AccountOption>["styles"];
  };

/** Selects one of the wallet's accounts. A controlled component: it shows the account that its caller passes. */
export const AccountsSelect = ({
  account: accountProp,
  accountsType,
  filterAccounts,
  onChange,
  showAccountsButton,
  hideSpendable,
  className,
  selectClassName,
  customStyles,
  selectWithBigFont,
  ...props
}: AccountsSelectProps) => {
  const choice = { account: accountProp, accountsType, filterAccounts, onChange };
  const { account, accounts, placeholder } = useAccountsSelect(choice);
  // With either prop the caller names the control, so the placeholder must not become a competing
  // name.
  const isNamed = props.id || props.ariaLabelledBy;
  return (
    <div className={classNames(styles.container, className)}>
      <Select
        aria-label={isNamed ? undefined : placeholder}
        placeholder={placeholder}
        value={account}
        options={accounts}
        onChange={(option) => option && onChange?.(option)}
        styles={customStyles}
        className={classNames(styles.select, selectClassName)}
        formatOptionLabel={({ name, spendable }, { context }) => (
          <div
            className={
              context === "menu"
                ? styles.label
                : classNames(styles.value, selectWithBigFont && styles.selectWithBigFont)
            }
          >
            <span className={styles.name}>{name}</span>
            {!hideSpendable && <Balance flat amount={spendable} classNameWrapper={styles.spendable} />}
          </div>
        )}
        {...props}
      />
      {showAccountsButton && <LinkToAccounts />}
    </div>
  );
};
