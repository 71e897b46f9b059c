/*
 * Draws the title, the help link and the "Add New" button of the accounts page. The button opens a
 * dialog for a passphrase and a name, and submitting it hands both to the callback from the props.
 * For a watching-only wallet the same flag disables the button and activates the notification
 * wrapped around it, so the two can't disagree.
 */
import { memo } from "react";
import { PassphraseModalButton } from "#app/components/buttons/index.ts";
import { StandaloneHeader } from "#app/components/layout/index.ts";
import { AddAccountModal } from "#app/components/modals/index.ts";
import { WatchOnlyWarnNotification } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { ACCOUNTS_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import type { useAccountsPage } from "./useAccountsPage.ts";

/**
 * `memo` pays off because the props are a boolean and a callback kept by `useCallback`: the header
 * is drawn again only when one of them changes, not on each render of the page.
 */
export const AccountsPageHeader = memo(
  ({ isCreateAccountDisabled, onGetNextAccountAttempt }: ReturnType<typeof useAccountsPage>) => (
    <StandaloneHeader
      title={<T id="accounts.title" m="Accounts" />}
      description={
        <T
          id="accounts.description"
          m={
            "Accounts allow you to keep separate records of your TAV funds.\nTransferring TAV across accounts will create a transaction on the blockchain."
          }
        />
      }
      iconType={ACCOUNTS_ICON}
      docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#accounts`}
      actionButton={
        <WatchOnlyWarnNotification isActive={isCreateAccountDisabled}>
          <PassphraseModalButton
            modalComponent={AddAccountModal}
            modalTitle={<T id="accounts.newAccountConfirmations" m="Create new account" />}
            buttonLabel={<T id="accounts.addNewButton" m="Add New" />}
            isDisabled={isCreateAccountDisabled}
            // the dialog can't be submitted without a passphrase
            onSubmit={(passphrase, name) => onGetNextAccountAttempt(passphrase ?? "", name)}
          />
        </WatchOnlyWarnNotification>
      }
    />
  ),
);
