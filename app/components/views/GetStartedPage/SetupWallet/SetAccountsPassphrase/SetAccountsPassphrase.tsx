/*
 * Asks for the current passphrase in order to move the wallet to passphrases for each account. It
 * adds the explanation with a link to the documentation, and leaves the migration to the callback.
 */
import type { ReactNode } from "react";
import { ExternalLink } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { PassphraseStep } from "../SetupStep/PassphraseStep.tsx";

/**
 * There is no cancel callback, and the step below gets no skip label, so it draws no Skip button:
 * the user can only submit or close the wallet.
 */
type Props = { onSubmitAccountsPassphrase: (passphrase: string) => unknown; error?: ReactNode };

/** Gives every account a passphrase of its own: wallets of older versions have a single one for all. */
export const SetAccountsPassphrase = ({ onSubmitAccountsPassphrase, error }: Props) => {
  // Also true when the wallet setup tries a passphrase it already knows, so it doesn't depend on a
  // submit from this screen.
  const { isSettingAccountsPassphrase } = useDaemonStartup(["isSettingAccountsPassphrase"]);
  return (
    <PassphraseStep
      title={<T id="getstarted.setAccountsPass.title" m="Migrate to per-account passphrases" />}
      description={
        <T
          id="getstarted.setAccountsPass.description"
          m="Quelmont now uses per-account locking, which requires a one time migration. Enter your current passphrase to perform this upgrade. Visit {link} to know more."
          values={{
            link: (
              <ExternalLink href={`${DOCUMENTATION_SITE}/wallets/quelmont/migrations`}>
                <T id="getstarted.setAccountsPass.docs" m="Tavrel docs" />
              </ExternalLink>
            ),
          }}
        />
      }
      error={error}
      passphraseTitle={<T id="process.settingPassAccts.title" m="Passphrase" />}
      continueLabel={<T id="process.settingPassAccts.button" m="Continue" />}
      onSubmit={onSubmitAccountsPassphrase}
      isBusy={isSettingAccountsPassphrase}
    />
  );
};
