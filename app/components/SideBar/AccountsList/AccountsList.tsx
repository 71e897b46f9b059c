/*
 * Draws the visible accounts of the wallet as rows of name and total, and marks the imported,
 * mixed and change accounts by style. It holds no state: the parent decides when the list is shown
 * and keeps the reference to its inner element.
 */
import { memo, type RefObject } from "react";
import { Balance } from "#app/components/shared/Balance/index.ts";
import { DEFAULT_ACCOUNT, IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { AccountBalance } from "#app/constants/records.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./AccountsList.module.css";

type Props = {
  isShowingAccounts: boolean;
  /**
   * Hidden accounts may be included, since they are filtered out here. The component is memoised,
   * so a changed balance needs a new array to be drawn.
   */
  balances: readonly AccountBalance[];
  /**
   * Compared strictly with each account number: null or undefined marks no row, while 0 marks
   * account 0.
   */
  mixedAccount?: number | null;
  changeAccount?: number | null;
  /**
   * Attached to the inner element that holds the rows, not to the outer one that carries the class
   * for showing them.
   */
  accountsListRef: RefObject<HTMLDivElement | null>;
};

/** The accounts with their balances. The list covers the menu while the total balance is hovered. */
export const AccountsList = memo(
  ({ isShowingAccounts, balances, mixedAccount, changeAccount, accountsListRef }: Props) => (
    <div className={classNames(styles.extended, isShowingAccounts && styles.showingAccounts)}>
      <div ref={accountsListRef} className={styles.extendedBottom}>
        {balances
          .filter(({ hidden }) => !hidden)
          .map(({ accountNumber, accountName, total }) => (
            <div
              key={accountNumber}
              className={classNames(
                styles.account,
                accountNumber === IMPORTED_ACCOUNT_NUMBER && styles.imported,
                accountNumber === mixedAccount && styles.mixed,
                accountNumber === changeAccount && styles.unmixed,
              )}
            >
              <span className={styles.accountName}>
                {accountName === DEFAULT_ACCOUNT ? (
                  <T id="sidebar.accounts.name.default" m="Primary Account" />
                ) : (
                  accountName
                )}
              </span>
              <span className={styles.accountNumber}>{total ? <Balance hideCurrency amount={total} /> : 0}</span>
            </div>
          ))}
      </div>
    </div>
  ),
);
