/*
 * Fills the shared device page and name form with the texts and instructions for a Ledger. The
 * wallet's data and actions arrive as props and pass through the spread unchanged. PreCreateWallet
 * draws this form when ledgerDevice is set, and a page for connecting the device otherwise.
 */
import { useIntl } from "react-intl";
import { T } from "#app/i18n/T.tsx";
import {
  DeviceWalletForm,
  type DeviceWalletFormProps,
  DeviceWalletPage,
} from "../DeviceWalletForm/DeviceWalletForm.tsx";
import styles from "./CreateLedgerWalletForm.module.css";

/**
 * The message ids are separate from those of the Trezor form, even where the English text is the
 * same, as in the error for a used name. Changing a text here therefore leaves the other form as
 * it was.
 */
export const CreateLedgerWalletForm = (wallet: DeviceWalletFormProps) => {
  const { formatMessage } = useIntl();
  return (
    <DeviceWalletPage
      title={<T id="createLedgerWallet.title" m="Create a Ledger-backed Quelmont Wallet" />}
      documents={["PreCreateLedgerWallet1", "PreCreateLedgerWallet2"]}
    >
      <h2 className={styles.subtitle}>
        <T id="createLedgerWallet.createAWallet" m="Create a Wallet" />
      </h2>
      <DeviceWalletForm
        {...wallet}
        texts={{
          label: <T id="createLedgerWallet.walletNameInput.label" m="Wallet Name" />,
          placeholder: formatMessage({
            id: "createLedgerWallet.walletNameInput.placeholder",
            defaultMessage: "Choose a name for your Ledger Wallet",
          }),
          nameError: <T id="createLedgerWallet.dupeWalletName.error" m="Please choose an unused wallet name" />,
          cancel: <T id="createLedgerWallet.cancel" m="Cancel" />,
          create: <T id="createLedgerWallet.createWallet" m="Create Wallet" />,
        }}
      />
    </DeviceWalletPage>
  );
};
