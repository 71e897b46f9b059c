/*
 * Draws the heading of an account's row, with its name, main amount and spendable amount, and
 * decides which account counts as the imported one. The same test is used by the details and the
 * frame of the row, so that they agree on what is disabled or left out.
 */
import { memo } from "react";
import { Balance } from "#app/components/shared/index.ts";
import { DEFAULT_ACCOUNT, IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { AccountBalance } from "#app/constants/records.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Header.module.css";

/** The imported account contains single imported keys; its coins can only be used for voting. */
export const isImported = ({ accountNumber }: AccountBalance) => accountNumber === IMPORTED_ACCOUNT_NUMBER;

export type HeaderProps = {
  account: AccountBalance;
  mixedAccount?: number | null;
  changeAccount?: number | null;
  /**
   * The state of the row, which can be ahead of `account.hidden`.
   */
  hidden: boolean;
  hasTickets: boolean;
};

/**
 * `memo` compares the props by identity: a new balance appears only if `account` is replaced by
 * another object, not if it is changed in place.
 */
export const Header = memo(({ account, mixedAccount, changeAccount, hidden, hasTickets }: HeaderProps) => {
  const { accountNumber, accountName, votingAuthority, total, spendable } = account;
  // Decides on the main amount too: the imported account shows its voting authority there, the
  // others their total.
  const imported = isImported(account);
  return (
    <div
      className={classNames(
        styles.detailsTop,
        imported && styles.imported,
        accountNumber === mixedAccount && styles.mixed,
        accountNumber === changeAccount && styles.unmixed,
        imported && !hasTickets && styles.disabled,
      )}
    >
      <div className={styles.topName}>
        {accountName === DEFAULT_ACCOUNT ? <T id="accounts.name.default" m="Primary Account" /> : accountName}
        {hidden && <span> (hidden)</span>}
      </div>
      <div className={styles.topFunds}>
        <Balance amount={imported ? votingAuthority : total} />
        <div className={styles.topSpendable}>
          <T id="accounts.row.spendable" m="Spendable:" />{" "}
          <Balance flat amount={spendable} classNameWrapper={styles.topSpendableValue} />
        </div>
      </div>
    </div>
  );
});
