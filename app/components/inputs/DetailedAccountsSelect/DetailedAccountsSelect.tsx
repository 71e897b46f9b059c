/*
 * Builds on AccountsSelect, replacing its look and its labels while leaving the list and the
 * selection to it. The menu shows each account's name and balance; the chosen account also gets a
 * balance caption and a class for its kind. That kind comes from comparing the account's number
 * with the imported, mixed and change accounts.
 */
import { Balance } from "#app/components/shared/Balance/index.ts";
import { IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { AccountsSelect, type AccountsSelectProps } from "../AccountsSelect/AccountsSelect.tsx";
import styles from "./DetailedAccountsSelect.module.css";
import { useDetailedAccountsSelect } from "./useDetailedAccountsSelect.ts";

/**
 * Needs only the account's number, so it also accepts objects that aren't full account records.
 */
export const isImported = ({ value }: Pick<AccountOption, "value">) => value === IMPORTED_ACCOUNT_NUMBER;

/** No line under the account unless it is focused: the name and balance are large enough. */
const customStyles: AccountsSelectProps["customStyles"] = {
  // The base styles come first so that these override them. The focus line is a shadow because a
  // shadow takes no space, so focusing doesn't move the layout.
  control: (base, { isFocused }) => ({
    ...base,
    minHeight: 0,
    padding: 0,
    border: "none",
    borderRadius: 0,
    boxShadow: isFocused ? "0 2px 0 var(--accent-blue)" : "none",
    background: "none",
  }),
  // Keeps the indicators at the top of the control, however tall the value beside them is.
  indicatorsContainer: (base) => ({ ...base, alignSelf: "flex-start", marginTop: "0.3rem" }),
};

/** Selects the account to send from, and shows its type and balance. */
export const DetailedAccountsSelect = (props: AccountsSelectProps) => {
  const { mixedAccount, changeAccount } = useDetailedAccountsSelect();

  // The first match wins, and an account of no special kind gets no class. The checks for an unset
  // mixed or change account come before each comparison.
  const kindOf = (account: AccountOption) => {
    if (isImported(account)) return styles.imported;
    if (mixedAccount && account.value === mixedAccount) return styles.mixed;
    if (changeAccount && account.value === changeAccount) return styles.unmixed;
  };

  // The caller's props follow the defaults and can replace the styles or labels. The class name
  // comes after them because it is merged: placed earlier, a caller's class would displace this
  // component's own.
  return (
    <AccountsSelect
      selectWithBigFont
      customStyles={customStyles}
      formatOptionLabel={(account, { context }) =>
        context === "menu" ? (
          <div className={classNames(styles.value, styles.option)}>
            <span className={styles.name}>{account.name}</span>
            <Balance flat amount={account.spendable} classNameWrapper={styles.spendable} />
          </div>
        ) : (
          <div className={styles.value}>
            <span className={classNames(styles.name, styles.icon, kindOf(account))}>{account.name}</span>
            <span className={styles.spendable}>
              <span className={styles.balanceLabel}>
                <T id="accountsSelect.balance" m="Balance:" />
              </span>
              <Balance flat amount={account.spendable} classNameAmount={styles.balanceAmount} />
            </span>
          </div>
        )
      }
      {...props}
      className={classNames(styles.detailedAccountSelect, props.className)}
    />
  );
};
