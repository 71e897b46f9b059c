/*
 * Draws the expanded part of an account's row: balances next to properties, and below them the
 * extended public key and the buttons. Nothing here keeps state. A button calls a callback from
 * the props, and the result comes back from the row as new props, such as `hidden` or
 * `showPubKey`. What is offered depends on the kind of account: the imported one has no public key
 * line and can be neither renamed nor hidden here.
 */
import { CopyToClipboardButton } from "#app/components/buttons/index.ts";
import { Balance } from "#app/components/shared/index.ts";
import { DEFAULT_ACCOUNT } from "#app/constants/quelmont.ts";
import type { AccountBalance } from "#app/constants/records.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { ExtendedKey } from "#app/reducers/control.ts";
import { isImported } from "../Header/Header.tsx";
import styles from "./AccountDetails.module.css";
import { ActionButton } from "./ActionButton.tsx";
import { DataLine } from "./DataLine/DataLine.tsx";

type Props = {
  account: AccountBalance;
  /**
   * The row's own state, which changes at once on a click; `account.hidden` is not read here.
   */
  hidden: boolean;
  /** The account from which the exchange client pays, which the client finds by its name. */
  dexAccount?: string | null;
  /** The key that was loaded last, of any account. */
  accountExtendedKey?: ExtendedKey;
  /**
   * Says that the user wants to see the key, not that it has arrived.
   */
  showPubKey: boolean;
  /** The form for renaming was shown here until now. */
  wasRenaming?: boolean;
  showRenameAccount: () => void;
  onTogglePubkey: () => void;
  hideAccount: () => void;
  showAccount: () => void;
};

/**
 * `Balances` and `Properties` take the fields of the account itself as their props, while the
 * other two parts need the callbacks and flags as well.
 */
export const AccountsDetails = (props: Props) => (
  <>
    <div className={styles.columns}>
      <Balances {...props.account} />
      <Properties {...props.account} />
    </div>
    <div className={classNames(styles.actions, styles.isRow)}>
      {!isImported(props.account) && <ExtendedPublicKey {...props} />}
      <Actions {...props} />
    </div>
  </>
);

/**
 * Passes the amounts on as they are. `Balance` does the formatting, so no sums or conversions
 * belong here.
 */
const Balances = (account: AccountBalance) => (
  <div>
    <h3 className={styles.title}>
      <T id="accounts.balances" m="Balances" />
    </h3>
    <dl>
      <DataLine>
        <T id="accounts.total" m="Total" />
        <Balance flat amount={account.total} />
      </DataLine>
      <DataLine>
        <T id="accounts.details.spendable" m="Spendable" />
        <Balance flat amount={account.spendable} />
      </DataLine>
      <DataLine>
        <T id="accounts.immatureRewards" m="Immature Rewards" />
        <Balance flat amount={account.immatureReward} />
      </DataLine>
      <DataLine>
        <T id="accounts.lockedByTickets" m="Locked By Tickets" />
        <Balance flat amount={account.lockedByTickets} />
      </DataLine>
      <DataLine>
        <T id="accounts.votingAuthority" m="Voting Authority" />
        <Balance flat amount={account.votingAuthority} />
      </DataLine>
      <DataLine>
        <T id="accounts.immatureStakingRewards" m="Immature Staking Rewards" />
        <Balance flat amount={account.immatureStakeGeneration} />
      </DataLine>
      <DataLine>
        <T id="accounts.unconfirmed" m="Unconfirmed" />
        <Balance flat amount={account.unconfirmed} />
      </DataLine>
    </dl>
  </div>
);

const Properties = ({ accountNumber, HDPath, externalKeys, internalKeys, importedKeys, unlocked }: AccountBalance) => (
  <div>
    <h3 className={styles.title}>
      <T id="accounts.properties" m="Properties" />
    </h3>
    <dl>
      <DataLine>
        <T id="accounts.number" m="Account number" />
        {accountNumber}
      </DataLine>
      <DataLine>
        <T id="accounts.hdPath" m="HD Path" />
        {HDPath}
      </DataLine>
      <DataLine>
        <T id="accounts.keys" m="Keys" />
        <T
          id="accounts.keys.counts"
          m="{external} external, {internal} internal, {imported} imported"
          values={{ external: externalKeys, internal: internalKeys, imported: importedKeys }}
        />
      </DataLine>
      <DataLine>
        <T id="accounts.lockStatus" m="Lock status" />
        {unlocked ? <T id="accounts.unlocked" m="unlocked" /> : <T id="accounts.locked" m="locked" />}
      </DataLine>
    </dl>
  </div>
);

/**
 * Shows the key if it was asked for and the loaded one belongs to this account. Until then,
 * "Hidden" stands in its place.
 */
const ExtendedPublicKey = ({ account, showPubKey, accountExtendedKey }: Props) => {
  // Only one key is held for all rows. If row 0 has revealed its key and row 2 then loads its own,
  // the numbers 2 and 0 differ, and row 0 shows "Hidden" rather than a key of another account.
  // With no key loaded, undefined equals no number; the comparison thus also proves to TypeScript
  // that the key exists where it is read below.
  const isShown = showPubKey && accountExtendedKey?.accountNumber === account.accountNumber;
  return (
    <div className={styles.pubkey}>
      <span className={styles.pubkeyLabel}>
        <T id="account.pubKey" m="Extended Public Key" />
      </span>
      {isShown ? (
        <>
          <span className={styles.pubkeyArea}>{accountExtendedKey.accExtendedPubKey}</span>
          <CopyToClipboardButton textToCopy={accountExtendedKey.accExtendedPubKey} />
        </>
      ) : (
        <span className={styles.pubkeyButton}>
          <T id="account.Hidden" m="Hidden" />
        </span>
      )}
    </div>
  );
};

/**
 * Offers only the commands that are possible for this account. Renaming is left out for the
 * account of the exchange client, which would no longer find it under a new name; without such an
 * account, all but the imported one can be renamed. `wasRenaming` returns the focus to the rename
 * button, which was replaced by the form and is mounted anew.
 */
const Actions = ({
  account,
  hidden,
  dexAccount,
  showPubKey,
  wasRenaming,
  showRenameAccount,
  onTogglePubkey,
  hideAccount,
  showAccount,
}: Props) => {
  const { accountName, total } = account;
  const isOwn = !isImported(account);
  // All three must hold: a primary account, or one with a total of even 1, gets no Hide button.
  // Show does not depend on this, so a hidden account that has received coins since can still be
  // brought back.
  const isHidable = isOwn && accountName !== DEFAULT_ACCOUNT && total === 0;
  return (
    <div className={styles.buttons}>
      {isOwn && accountName !== dexAccount && (
        <ActionButton
          name={{ id: "accounts.rename.tip", defaultMessage: "Rename Account" }}
          className={styles.renameButton}
          autoFocus={wasRenaming}
          onClick={showRenameAccount}
        />
      )}
      {isOwn && (
        <ActionButton
          name={
            showPubKey
              ? { id: "accounts.hide.pubkey", defaultMessage: "Hide Pubkey" }
              : { id: "accounts.reveal.pubkey", defaultMessage: "Reveal Pubkey" }
          }
          className={showPubKey ? styles.revealPubkeyButtonHide : styles.revealPubkeyButtonShow}
          onClick={onTogglePubkey}
        />
      )}
      {isHidable && !hidden && (
        <ActionButton
          name={{ id: "accounts.hide.tip", defaultMessage: "Hide" }}
          className={styles.hideButton}
          onClick={hideAccount}
        />
      )}
      {hidden && (
        <ActionButton
          name={{ id: "accounts.show.tip", defaultMessage: "Show" }}
          className={styles.showButton}
          onClick={showAccount}
        />
      )}
    </div>
  );
};
