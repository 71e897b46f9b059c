/*
 * Lets the user connect an account to the DEX, either a new one made with a passphrase and a name
 * or an existing one picked from a list. Both ways start in the page's hook, which also holds the
 * picked account and names the account to leave out of the list. While either request runs, all
 * the controls are locked, so the two can't overlap.
 */
import { KeyBlueButton, PassphraseModalButton } from "#app/components/buttons/index.ts";
import { AccountsSelect } from "#app/components/inputs/index.ts";
import { AddAccountModal } from "#app/components/modals/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Panel } from "../Panel/Panel.tsx";
import styles from "./CreateDexAcctPage.module.css";
import { useCreateDexAcctPage } from "./useCreateDexAcctPage.ts";

export const CreateDexAcctPage = () => {
  const page = useCreateDexAcctPage();
  // Locks the whole panel, while each button's `loading` follows only its own request, so the
  // spinner shows which of the two was started. Selecting also needs a picked account, which is
  // missing at first.
  const isBusy = page.dexAccountAttempt || page.dexSelectAccountAttempt;
  return (
    <Panel>
      <p>
        <T
          id="dex.newAccount"
          m="Please create a new or select an existing account that will be connected to the DEX.  Transfer funds in and out of this account to deposit/withdrawal funds from what is accessible at the DEX."
        />
      </p>
      <PassphraseModalButton
        modalComponent={AddAccountModal}
        modalTitle={<T id="dex.createDexAccount" m="Create DEX Account" />}
        buttonLabel={<T id="dex.createDexAccountButton" m="Create DEX Account" />}
        disabled={isBusy}
        loading={page.dexAccountAttempt}
        onSubmit={page.onCreateDexAccount}
      />
      <span className={styles.accountSelectLabel}>
        <T id="dex.createDexAccount.or" m="or" />
      </span>
      <div className={styles.buttons}>
        <AccountsSelect
          className={styles.accountSelect}
          accountsType="visible"
          filterAccounts={page.leftOut}
          account={page.account}
          onChange={page.setAccount}
          isDisabled={isBusy}
        />
        <KeyBlueButton
          disabled={isBusy || !page.account}
          loading={page.dexSelectAccountAttempt}
          onClick={page.onSelectDexAccount}
        >
          <T id="dex.createDexAccount.selectAnExistingAccount" m="Select an existing account" />
        </KeyBlueButton>
      </div>
    </Panel>
  );
};
