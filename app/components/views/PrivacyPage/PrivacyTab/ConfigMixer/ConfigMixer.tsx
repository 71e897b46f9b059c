import { useState } from "react";
import { Documentation, Subtitle } from "#app/components/shared/index.ts";
import { CHANGE_ACCOUNT, MIXED_ACCOUNT } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import type { usePrivacy } from "../hooks/usePrivacy.ts";
import styles from "./ConfigMixer.module.css";
import { CreateDefaultAccounts } from "./CreateDefaultAccounts.tsx";
import { CreateNeededAccounts } from "./CreateNeededAccounts.tsx";

type Props = Pick<
  ReturnType<typeof usePrivacy>,
  "accounts" | "createNeededAccounts" | "createMixerAccountAttempt" | "isCreateAccountDisabled"
>;

/** The properties of both buttons that create the accounts. */
export type CreationProps = {
  mixedAccountName: string;
  changeAccountName: string;
  setMixedAccountName: (name: string) => void;
  setChangeAccountName: (name: string) => void;
  isValid: boolean;
  isCreateAccountDisabled: boolean;
  createMixerAccountAttempt: boolean;
  onSubmit: (passphrase: string | null) => void;
};

/** Creates the mixer's two accounts, with other names if the default ones are in use. */
export const ConfigMixer = ({
  accounts,
  createNeededAccounts,
  createMixerAccountAttempt,
  isCreateAccountDisabled,
}: Props) => {
  // decided once, because a failed attempt may have created one of the accounts
  const [areAccountsAvailable] = useState(
    () => !accounts.some(({ accountName }) => accountName === MIXED_ACCOUNT || accountName === CHANGE_ACCOUNT),
  );
  const [mixedAccountName, setMixedAccountName] = useState(areAccountsAvailable ? MIXED_ACCOUNT : "");
  const [changeAccountName, setChangeAccountName] = useState(areAccountsAvailable ? CHANGE_ACCOUNT : "");
  const Creation = areAccountsAvailable ? CreateDefaultAccounts : CreateNeededAccounts;
  return (
    <div className={styles.pageWrapper}>
      <Subtitle title={<T id="privacy.config.subtitle" m="Privacy Configuration" />} />
      <Documentation name="MixerIntroduction" />
      <Creation
        {...{ mixedAccountName, changeAccountName, setMixedAccountName, setChangeAccountName }}
        {...{ isCreateAccountDisabled, createMixerAccountAttempt }}
        isValid={Boolean(mixedAccountName && changeAccountName)}
        // the dialog can't be submitted without a passphrase
        onSubmit={(passphrase) => createNeededAccounts(passphrase ?? "", mixedAccountName, changeAccountName)}
      />
    </div>
  );
};
