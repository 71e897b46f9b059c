/*
 * Offers to create the mixer's two accounts under the default names, after asking for the private
 * passphrase. It neither asks for the names nor passes them on: ConfigMixer holds them and adds
 * them to the passphrase in onSubmit. While an attempt runs, the button is disabled, so a second
 * one can't be started beside it.
 */
import { PassphraseModalButton } from "#app/components/buttons/index.ts";
import { WatchOnlyWarnNotification } from "#app/components/shared/index.ts";
import { CHANGE_ACCOUNT, MIXED_ACCOUNT } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./ConfigMixer.module.css";
import type { CreationProps } from "./ConfigMixer.tsx";

/**
 * The names and setters of CreationProps are left out on purpose. ConfigMixer chooses this
 * component only after filling both names, so isValid is true from the first render.
 */
export const CreateDefaultAccounts = ({
  isValid,
  isCreateAccountDisabled,
  createMixerAccountAttempt,
  onSubmit,
}: CreationProps) => (
  <>
    <p>
      <T
        id="privacy.create.default.description"
        m="Do you wish to create default mixing accounts {mixed} and {change}? {boldMessage}"
        values={{
          mixed: MIXED_ACCOUNT,
          change: CHANGE_ACCOUNT,
          boldMessage: (
            <span className={styles.bold}>
              <T id="privacy.create.default.undone.message" m="This action can not be undone" />
            </span>
          ),
        }}
      />
    </p>
    <WatchOnlyWarnNotification isActive={isCreateAccountDisabled}>
      <PassphraseModalButton
        modalTitle={<T id="accounts.defaultAccountConfirmations" m="Create default accounts" />}
        buttonLabel={<T id="accounts.createDefaultAcc" m="Create default Accounts" />}
        isValid={isValid}
        isDisabled={isCreateAccountDisabled || createMixerAccountAttempt}
        loading={createMixerAccountAttempt}
        onSubmit={onSubmit}
      />
    </WatchOnlyWarnNotification>
  </>
);
