/*
 * Draws the form for a wallet that isn't on a device, with advanced options if it is being
 * restored. The components here keep no state: CreateWalletForm passes the wallet's data and
 * actions to AdvancedOptions, which passes them to MasterPubKey while watch only is on. The submit
 * key in the name and key fields and the main button all call the same createWallet, and errors
 * come back as flags in the props.
 */
import { useIntl } from "react-intl";
import { DocButton, InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { IntegerInput, TextInput } from "#app/components/inputs/index.ts";
import { Collapse } from "#app/components/shared/Collapse/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { Checkbox, classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { ContentContainer, Input, Label, Row } from "../../helpers/index.ts";
import type { NewWallet } from "../../hooks/usePreCreateWallet.ts";
import { LoaderTitleMsg, messages } from "../../messages/index.ts";
import styles from "./CreateWalletForm.module.css";

/**
 * The help button appends a fragment to this address, one for a new wallet and another for a
 * restored one, so it must not end in a fragment itself.
 */
const GUIDE = `${DOCUMENTATION_SITE}/wallets/quelmont/quelmont-setup/`;

type Props = NewWallet & {
  /**
   * A missing flag counts as false, here and for lacksPublicKey. A form with neither is the one
   * for restoring, with its options collapsed.
   */
  isCreateNewWallet?: boolean;
  /** All other data of the wallet are known: only its public key is missing. */
  lacksPublicKey?: boolean;
};

/**
 * The field exists only while isWatchingOnly is set. Its errors show in two cases: after a failed
 * attempt, or as soon as masterPubKeyError is set. With hasFailedAttemptPubKey false and
 * masterPubKeyError true, for example, the message appears without any attempt, whereas the name
 * field waits for hasFailedAttemptName. Here lacksPublicKey only decides the focus, which is why
 * it is split from the rest.
 */
const MasterPubKey = ({ lacksPublicKey, ...wallet }: Props) => {
  const { formatMessage } = useIntl();
  return (
    <div className={styles.extra}>
      <label htmlFor="masterPubKeyInput">
        <T id="createwallet.walletmasterpubkey.label" m="Master Pub Key" />:
      </label>
      <TextInput
        id="masterPubKeyInput"
        className={styles.daemonLongInput}
        required
        autoFocus={lacksPublicKey}
        value={wallet.walletMasterPubKey}
        placeholder={formatMessage(messages.messageWalletMasterPubKey)}
        showErrors={wallet.hasFailedAttemptPubKey || wallet.masterPubKeyError}
        invalid={wallet.masterPubKeyError}
        invalidMessage={formatMessage(messages.messageWalletMasterPubkeyError)}
        onChange={({ target }) => wallet.onChangeCreateWalletMasterPubKey(target.value)}
        onKeyDownSubmit={wallet.createWallet}
      />
    </div>
  );
};

/**
 * Each option calls its handler on every change, so there is no separate step that applies them.
 * The component is used in two places, inside the collapsible section and directly in the form,
 * and must work in both. It doesn't receive isCreateNewWallet, because CreateWalletForm takes that
 * flag out of the props that it passes on.
 */
const AdvancedOptions = (wallet: Props) => {
  const { formatMessage } = useIntl();
  return (
    <div className={styles.advancedOptionList}>
      <div>
        <Checkbox
          id="watchonly"
          checked={wallet.isWatchingOnly}
          onChange={wallet.toggleWatchOnly}
          label={<T id="createwallet.watchOnly.label" m="Watch only" />}
          description={formatMessage(messages.messageWalletWatchOnlyDescription)}
        />
        {wallet.isWatchingOnly && <MasterPubKey {...wallet} />}
      </div>
      <div>
        <Checkbox
          id="disableCoinTypeUpgrades"
          checked={wallet.disableCoinTypeUpgrades}
          onChange={wallet.toggleDisableCoinTypeUpgrades}
          label={<T id="createwallet.disableCoinTypeUpgrades.label" m="Disable coin type upgrades" />}
          description={formatMessage(messages.messageDisablecointypeupgrades)}
        />
      </div>
      <div className={styles.gapLimit}>
        <label htmlFor="gap-limit-input">
          <T id="createwallet.gapLimit.label" m="Gap Limit" />:
        </label>
        <IntegerInput
          id="gap-limit-input"
          className={styles.gapLimitInput}
          value={wallet.gapLimit}
          onChange={({ target }) => wallet.setGapLimit(target.value)}
        />
        <div className={styles.gapLimitDesc}>{formatMessage(messages.messageGapLimit)}</div>
      </div>
    </div>
  );
};

/**
 * A new wallet only needs a name; a restored one can also be watching-only, or use keys and addresses of an older type.
 */
export const CreateWalletForm = ({ isCreateNewWallet, lacksPublicKey, ...wallet }: Props) => {
  // The two flags lead to three layouts. A new wallet shows just the name; a restored one adds the
  // options inside Collapse; with lacksPublicKey the options stand open, so that the key field
  // isn't hidden. In that last case the name field gives up the focus, and the key field takes it
  // if isWatchingOnly is set. The flag was destructured out of wallet, so it has to be passed to
  // AdvancedOptions explicitly, or the key field would not get the focus.
  const { formatMessage } = useIntl();
  // Both branches of the label use this element: plain for a new wallet, and wrapped in an
  // explaining tooltip for a restored one.
  const nameLabel = <T id="createwallet.walletname.label" m="Wallet Name" />;
  return (
    <>
      <ContentContainer>
        <LoaderTitleMsg />
      </ContentContainer>
      <div className={styles.titleArea}>
        <div className={classNames(styles.iconSmall, isCreateNewWallet ? styles.new : styles.restore)} />
        <h1 className={styles.title}>
          {formatMessage(isCreateNewWallet ? messages.newSeedTabMsg : messages.restoreTabMsg)}
        </h1>
        <DocButton
          className={styles.docButton}
          docUrl={`${GUIDE}${isCreateNewWallet ? "#create-a-new-wallet" : "#restore-existing-wallet"}`}
        />
      </div>
      <Row>
        <Label>
          <label htmlFor="walletNameInput">
            {isCreateNewWallet ? (
              nameLabel
            ) : (
              <Tooltip content={formatMessage(messages.messageWalletNameTooltip)}>{nameLabel}</Tooltip>
            )}
          </label>
        </Label>
        <Input>
          <TextInput
            id="walletNameInput"
            required
            autoFocus={!lacksPublicKey}
            value={wallet.newWalletName}
            placeholder={formatMessage(messages.messageWalletNamePlaceholder)}
            showErrors={wallet.hasFailedAttemptName}
            invalid={wallet.walletNameError}
            invalidMessage={formatMessage(messages.messageWalletDupeNameError)}
            onChange={({ target }) => wallet.onChangeCreateWalletName(target.value)}
            onKeyDownSubmit={wallet.createWallet}
          />
        </Input>
      </Row>
      {!isCreateNewWallet && (
        <div className={styles.advancedOptions}>
          {lacksPublicKey ? (
            <AdvancedOptions {...wallet} lacksPublicKey />
          ) : (
            <Collapse
              header={<T id="createwallet.advancedOptions.label" m="Advanced Options" />}
              content={<AdvancedOptions {...wallet} />}
            />
          )}
        </div>
      )}
      <div className={classNames(styles.buttonContrainer, isCreateNewWallet && styles.short)}>
        <InvisibleButton onClick={wallet.hideCreateWalletForm}>
          <T id="advancedStartup.cancel" m="Cancel" />
        </InvisibleButton>
        <KeyBlueButton loading={wallet.isCreating} onClick={wallet.createWallet}>
          {isCreateNewWallet ? (
            <T id="wallet.creating.button" m="Creating" />
          ) : (
            <T id="wallet.create.button" m="Continue" />
          )}
        </KeyBlueButton>
      </div>
    </>
  );
};
