/*
 * Lays out the screen for choosing a wallet: a heading, the ways to add a wallet, a card for each
 * known one, and a short list of tutorials. Without wallets the add buttons are shown large and
 * alone; otherwise they form a toolbar above the cards, and editWallets switches the cards between
 * opening and removing. The edit switch and the handlers belong to the parent, so a click here
 * ends in a callback.
 */
import { useIntl } from "react-intl";
import { RemoveWalletButton } from "#app/components/buttons/index.ts";
import { Step } from "#app/components/layout/Step/Step.tsx";
import { Subtitle } from "#app/components/shared/index.ts";
import {
  type TutorialName,
  TutorialOverview,
  tutorialShortList,
  tutorials,
} from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { ButtonIcon, classNames, Tooltip } from "#app/du-do/index.ts";
import { withVisibleLetters } from "#app/helpers/strings.ts";
import { T } from "#app/i18n/T.tsx";
import type { AvailableWalletOption } from "#app/selectors/index.ts";
import { ContentContainer, FormContainer } from "../../helpers/index.ts";
import { LoaderTitleMsg, LoaderTitleMsgChooseTheWalletToAccess, messages } from "../../messages/index.ts";
import styles from "./Form.module.css";
import { WalletCard } from "./WalletCard.tsx";

type Props = {
  availableWallets: readonly AvailableWalletOption[];
  /**
   * False: a click on a card opens its wallet. True: the cards are not clickable, and each has a
   * remove button.
   */
  editWallets: boolean;
  onToggleEditWallet: () => void;
  /**
   * Gets the whole option, not only the name. The unknown result also admits a handler that
   * returns a promise.
   */
  onRemoveWallet: (wallet: AvailableWalletOption) => unknown;
  submitChosenWallet: (choice: { selectedWallet: SelectedWallet }) => void;
  /**
   * True for a new seed, false to restore from an existing one.
   */
  showCreateWalletForm: (isNew: boolean) => void;
  showCreateTrezorBackedWalletForm: () => void;
  showCreateLedgerBackedWalletForm: () => void;
  onShowOnboardingTutorial: (name: TutorialName) => void;
};

/**
 * Picked from Props, so a changed signature there applies here as well.
 */
type AddProps = Pick<
  Props,
  "showCreateWalletForm" | "showCreateTrezorBackedWalletForm" | "showCreateLedgerBackedWalletForm"
> & { className?: string };

/** The four buttons for adding a wallet. */
const AddButtons = ({ className, ...show }: AddProps) => {
  const { formatMessage } = useIntl();
  // The type is both the icon and the React key, so it must stay unique in this list. Create and
  // restore open the same form and differ only in the boolean; the two devices have handlers of
  // their own.
  const ways = [
    { type: "create", text: messages.newSeedTabMsg, onClick: () => show.showCreateWalletForm(true) },
    { type: "restore", text: messages.restoreTabMsg, onClick: () => show.showCreateWalletForm(false) },
    { type: "trezor", text: messages.trezorTabMsg, onClick: show.showCreateTrezorBackedWalletForm },
    { type: "ledger", text: messages.ledgerTabMsg, onClick: show.showCreateLedgerBackedWalletForm },
  ] as const;
  // The result is an array without a wrapper, so the buttons become direct children of the
  // container the form puts them in. In the toolbar no className is passed.
  return ways.map(({ type, text, onClick }) => (
    <ButtonIcon key={type} type={type} className={className} onClick={onClick}>
      {formatMessage(text)}
    </ButtonIcon>
  ));
};

/**
 * The name goes through withVisibleLetters, as it does on the card, so the user confirms the same
 * spelling that the list shows. Calling useIntl among the props is allowed, because it still runs
 * unconditionally on each render.
 */
const Remove = ({ wallet, onSubmit }: { wallet: string; onSubmit: () => void }) => (
  <Tooltip content={<T id="walletselection.removeWalletButton" m="Remove Wallet" />}>
    <RemoveWalletButton
      className={classNames(styles.displayWalletButton, styles.remove)}
      ariaLabel={useIntl().formatMessage({
        id: "walletselection.removeWalletButton",
        defaultMessage: "Remove Wallet",
      })}
      danger
      modalTitle={
        <T
          id="walletselection.removeConfirmModal.title"
          m="Remove {wallet}"
          values={{
            wallet: <span className={classNames("mono", styles.removedName)}>{withVisibleLetters(wallet)}</span>,
          }}
        />
      }
      modalContent={
        <T
          id="walletselection.removeConfirmModal.content"
          m="Warning this action is permanent! Please make sure you have backed up your wallet's seed before proceeding."
        />
      }
      onSubmit={onSubmit}
    />
  </Tooltip>
);

/**
 * The rest object holds the three add handlers and onShowOnboardingTutorial. It is spread whole
 * into AddButtons, which does not use the last one; the tutorials at the bottom do.
 */
export const WalletSelectionForm = ({
  availableWallets,
  editWallets,
  onToggleEditWallet,
  onRemoveWallet,
  submitChosenWallet,
  ...show
}: Props) => {
  const { formatMessage } = useIntl();
  // The empty list is tested before editWallets, so after the last wallet is removed in edit mode
  // the large add buttons appear. Each card gets either an action or an onClick, not both. Cards
  // are keyed by label, so two wallets with the same label would clash.
  return (
    <div className={styles.container}>
      <ContentContainer>
        <h1 className={styles.title}>
          <LoaderTitleMsg />,<br />
          <LoaderTitleMsgChooseTheWalletToAccess />
        </h1>
      </ContentContainer>
      <FormContainer>
        {availableWallets.length === 0 ? (
          <div className={styles.largeButtons}>
            <AddButtons {...show} className={styles.largeButtonIcon} />
          </div>
        ) : (
          <>
            <Step name={editWallets} className={styles.buttons}>
              {editWallets ? (
                <ButtonIcon type="cancel" className={styles.close} onClick={onToggleEditWallet}>
                  {formatMessage(messages.closeEditWallets)}
                </ButtonIcon>
              ) : (
                <>
                  <AddButtons {...show} />
                  <ButtonIcon type="edit" onClick={onToggleEditWallet}>
                    {formatMessage(messages.editWallets)}
                  </ButtonIcon>
                </>
              )}
            </Step>
            <div className={styles.displayWalletContainer}>
              {availableWallets.map((wallet) => (
                <WalletCard
                  key={wallet.label}
                  wallet={wallet}
                  {...(editWallets
                    ? { action: <Remove wallet={wallet.value.wallet} onSubmit={() => onRemoveWallet(wallet)} /> }
                    : { onClick: () => submitChosenWallet({ selectedWallet: wallet }) })}
                />
              ))}
            </div>
          </>
        )}
      </FormContainer>
      <Subtitle
        className={styles.subtitle}
        title={<T id="getstarted.tutorials.learnAboutTavrel" m="Learn about tavrel" />}
      />
      <div className={styles.tutorials}>
        {tutorialShortList.map((name) => (
          <TutorialOverview
            key={name}
            name={name}
            tutorials={tutorials}
            viewTutorialHandler={show.onShowOnboardingTutorial}
            showProgressBar={false}
          />
        ))}
      </div>
    </div>
  );
};
