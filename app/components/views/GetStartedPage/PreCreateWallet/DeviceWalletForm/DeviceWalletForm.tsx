/*
 * Provides the frame and the name form that the Ledger and Trezor pages share. DeviceWalletPage
 * sets instructions beside its children, and the callers place DeviceWalletForm among these. The
 * name and its error flags come from the parent; typing goes back through
 * onChangeCreateWalletName, while the submit key and the create button both call createWallet.
 */
import type { ReactNode } from "react";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { Documentation } from "#app/components/shared/index.ts";
import { Title } from "../../helpers/index.ts";
import type { NewWallet } from "../../hooks/usePreCreateWallet.ts";
import styles from "./DeviceWalletForm.module.css";

/**
 * Leaves out what a device wallet doesn't ask for, such as the gap limit or the master public key.
 * PreCreateWallet can still spread its whole wallet into the forms, because TypeScript doesn't
 * reject extra properties from a spread. A field that the form starts to use must be added here
 * first.
 */
export type DeviceWalletFormProps = Pick<
  NewWallet,
  | "newWalletName"
  | "walletNameError"
  | "hasFailedAttemptName"
  | "onChangeCreateWalletName"
  | "isCreating"
  | "createWallet"
  | "hideCreateWalletForm"
>;

/**
 * The names in documents also serve as React keys, so a list must not repeat a name.
 */
type FrameProps = { title: ReactNode; documents: readonly string[]; children: ReactNode };

/** The description of a wallet on a device, with instructions. */
export const DeviceWalletPage = ({ title, documents, children }: FrameProps) => (
  <div className={styles.container}>
    <Title className={styles.title}>{title}</Title>
    <div className={styles.grid}>
      <div>
        {documents.map((name) => (
          <Documentation key={name} name={name} />
        ))}
      </div>
      <div>{children}</div>
    </div>
  </div>
);

/**
 * The callers supply finished texts, because the message ids differ for each device.
 */
type Texts = { label: ReactNode; placeholder: string; nameError: ReactNode; cancel: ReactNode; create: ReactNode };

/** Asks for the name of a wallet on a device, which provides all other data. */
export const DeviceWalletForm = ({ texts, ...wallet }: DeviceWalletFormProps & { texts: Texts }) => (
  <>
    <TextInput
      id="walletNameInput"
      className={styles.walletNameInput}
      required
      newBiggerFontStyle
      label={texts.label}
      placeholder={texts.placeholder}
      value={wallet.newWalletName}
      showErrors={wallet.hasFailedAttemptName}
      invalid={wallet.walletNameError}
      invalidMessage={texts.nameError}
      onChange={({ target }) => wallet.onChangeCreateWalletName(target.value)}
      onKeyDownSubmit={wallet.createWallet}
    />
    <div className={styles.buttonContrainer}>
      <InvisibleButton onClick={wallet.hideCreateWalletForm}>{texts.cancel}</InvisibleButton>
      <KeyBlueButton loading={wallet.isCreating} onClick={wallet.createWallet}>
        {texts.create}
      </KeyBlueButton>
    </div>
  </>
);
