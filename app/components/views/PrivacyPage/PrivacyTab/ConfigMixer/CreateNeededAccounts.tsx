/*
 * Offers to create the mixer's two accounts when a default name is already taken, with a dialog
 * that asks for both names and the passphrase. The typed names go back through the setters into
 * ConfigMixer, which submits them together with the passphrase.
 */
import { PassphraseModalButton } from "#app/components/buttons/index.ts";
import { AddMixerAccountsModal } from "#app/components/modals/index.ts";
import { WatchOnlyWarnNotification } from "#app/components/shared/index.ts";
import { CHANGE_ACCOUNT, MIXED_ACCOUNT } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./ConfigMixer.module.css";
import type { CreationProps } from "./ConfigMixer.tsx";

/**
 * Serves as both the button's label and the dialog's title.
 */
const label = <T id="accounts.createNeededAcc" m="Create Needed Accounts" />;

/**
 * The rest, names, holds the two names and their setters and goes on to the dialog. A property
 * added to CreationProps ends up there too, unless it is taken out here. The check of the names is
 * passed as parentIsValid, so filling in the passphrase alone doesn't enable the dialog's button.
 */
export const CreateNeededAccounts = ({
  isValid,
  isCreateAccountDisabled,
  createMixerAccountAttempt,
  onSubmit,
  ...names
}: CreationProps) => (
  <>
    <p>
      <T
        id="privacy.create.needed.description"
        m={
          "It looks like you already have one of the default accounts: {mixed} and {change}.\n          You will need to create 2 new accounts for using the mixer. {boldMessage}"
        }
        values={{
          mixed: MIXED_ACCOUNT,
          change: CHANGE_ACCOUNT,
          boldMessage: (
            <span className={styles.bold}>
              <T id="privacy.create.needed.undone.message" m="This action can not be undone" />
            </span>
          ),
        }}
      />
    </p>
    <WatchOnlyWarnNotification isActive={isCreateAccountDisabled}>
      <PassphraseModalButton
        modalComponent={AddMixerAccountsModal}
        modalTitle={label}
        buttonLabel={label}
        isDisabled={isCreateAccountDisabled || createMixerAccountAttempt}
        loading={createMixerAccountAttempt}
        parentIsValid={isValid}
        onSubmit={onSubmit}
        {...names}
      />
    </WatchOnlyWarnNotification>
  </>
);
