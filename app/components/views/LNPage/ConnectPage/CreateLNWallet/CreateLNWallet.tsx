/*
 * Renders the choices offered before a wallet is first created: a two-way toggle for the account,
 * and a path field for a backup file. It keeps no state of its own; values come in through props
 * and changes go out through callbacks, so the choices live in the parent and outlast this
 * component. The account selector and its warning are shown only while the toggle stands on
 * "right", whereas the backup field belongs to both sides.
 */
import { useIntl } from "react-intl";
import { CvUiInfoDocModalButton, TextToggle } from "#app/components/buttons/index.ts";
import { AccountsSelect, PathBrowseInput } from "#app/components/inputs/index.ts";
import { AnimatedContainer } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";
import styles from "./CreateLNWallet.module.css";

type Props = {
  /**
   * Undefined if there is neither a default nor a visible account. It is kept while the toggle
   * stands on "left", so a selection survives switching back and forth.
   */
  account?: AccountOption;
  /**
   * "left" stands for a new account, "right" for the one in `account`. The same strings name the
   * sides of the toggle, so they have to match what it reports.
   */
  accountOption: "left" | "right";
  /**
   * Only the path passes through here; this component doesn't read the file.
   */
  scbFile: string;
  setScbFile: (path: string) => void;
  onChangeAccount: (option: AccountOption) => void;
  onAccountOptionClick: (side: "left" | "right") => void;
};

/** The options of the first start: the node's account, and a backup of earlier channels. */
export const CreateLNWallet = (props: Props) => {
  const { account, accountOption, scbFile, setScbFile, onChangeAccount, onAccountOptionClick } = props;
  const { formatMessage } = useIntl();
  return (
    <>
      <div className={styles.accountSelection}>
        <TextToggle
          className={styles.textToggle}
          leftText={<T id="ln.connectPage.createAccount" m="Create New Wallet account" />}
          rightText={<T id="ln.connectPage.useAccount" m="Use Existing Wallet Account" />}
          activeButton={accountOption}
          toggleAction={onAccountOptionClick}
        />
        <AnimatedContainer show={accountOption === "right"} childrenClassName={styles.existingAccount}>
          {/* the displayed account is the one that is used */}
          <AccountsSelect accountsType="visible" selectWithBigFont account={account} onChange={onChangeAccount} />
          <div className={styles.existingAccountWarning}>
            <b>
              <T id="ln.connectPage.useExistingAccountWarningAttention" m="Attention: " />
            </b>
            <T
              id="ln.connectPage.useExistingAccountWarning"
              m={
                "note that a running LN wallet maintains unencrypted keys\nin memory while it's running and also takes control of all funds of the\ngiven account. It's recommended to have an account dedicated to LN\noperations and only transfer the funds you intend to use in LN to it."
              }
            />
          </div>
        </AnimatedContainer>
      </div>
      <div className={styles.fileInputOpt}>
        <PathBrowseInput
          id="fileInput"
          className={styles.fileInput}
          label={formatMessage({ id: "ln.connectPage.backupFile", defaultMessage: "Restore SCB backup" })}
          placeholder={formatMessage({
            id: "ln.connectPage.backupFilePlaceholder",
            defaultMessage: "Select a path...",
          })}
          value={scbFile}
          onChange={setScbFile}
        />
        <CvUiInfoDocModalButton document="LNBackupInfo" />
      </div>
    </>
  );
};
