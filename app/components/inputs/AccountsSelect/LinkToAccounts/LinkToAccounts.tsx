/*
 * Wraps an icon button in a tooltip and takes its click handler and icon colour from
 * useLinkToAccounts. AccountsSelect renders it after its select when showAccountsButton is set.
 */
import { ButtonIcon, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./LinkToAccounts.module.css";
import { useLinkToAccounts } from "./useLinkToAccounts.ts";

/** A link to the page of the accounts. */
export const LinkToAccounts = () => {
  const { goToAccounts, iconColor } = useLinkToAccounts();
  return (
    <Tooltip content={<T id="accountsButton.tip" m="Accounts" />} className={styles.icon}>
      <ButtonIcon
        type="accounts"
        iconColor={iconColor}
        iconBackgroundColor="var(--input-color)"
        onClick={goToAccounts}
      />
    </Tooltip>
  );
};
