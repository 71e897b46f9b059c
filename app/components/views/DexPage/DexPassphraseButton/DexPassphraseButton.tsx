/*
 * Wraps the general passphrase button with the texts for the DEX passphrase, leaving the label and
 * the action to the caller. An empty passphrase is dropped here and never reaches onSubmit.
 */
import type { ReactNode } from "react";
import { useIntl } from "react-intl";
import { PassphraseModalButton } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";

/**
 * isBusy both disables the button and shows it as loading. The result of onSubmit isn't used, so a
 * caller may return a promise.
 */
type Props = { label: ReactNode; isBusy: boolean; onSubmit: (passphrase: string) => unknown };

/** A button that asks for the exchange's own password. */
export const DexPassphraseButton = ({ label, isBusy, onSubmit }: Props) => {
  const { formatMessage } = useIntl();
  return (
    <PassphraseModalButton
      modalTitle={<T id="dex.loginPassphrase" m="Enter DEX Passphrase" />}
      passphraseLabel={<T id="dex.loginDexPassphrase" m="DEX Passphrase" />}
      passphrasePlaceholder={formatMessage({
        id: "appPassphrase.newPassphrasePlaceholder",
        defaultMessage: "Write your DEX Passphrase",
      })}
      buttonLabel={label}
      disabled={isBusy}
      loading={isBusy}
      onSubmit={(passphrase) => passphrase && onSubmit(passphrase)}
    />
  );
};
