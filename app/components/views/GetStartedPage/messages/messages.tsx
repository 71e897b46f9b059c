/** Texts that several start screens share. The elements render them; `messages` are for places that need a string. */
import { ExternalLink } from "#app/components/shared/ExternalLink/index.ts";
import { MAIN_SITE } from "#app/constants/endpoints.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./messages.module.css";

/**
 * UpdateAvailableLink opens this address whichever release was announced; the release's tag does
 * not become part of it.
 */
const DOWNLOADS_PAGE = `${MAIN_SITE}/downloads`;

/**
 * These exports are components, so they are written as JSX tags. Passing one where a string is
 * expected, such as a placeholder or an aria-label, would hand over a function instead of a text.
 */
export const LogsLinkMsg = () => <T id="getStarted.btnLogs" m="Logs" />;
export const SettingsLinkMsg = () => <T id="getStarted.btnSettings" m="Settings" />;
export const LearnBasicsMsg = () => <T id="getStarted.learnBasics" m="Learn the Basics" />;
export const ReleaseInfoMsg = () => <T id="getStarted.releaseInfo" m="Release Info" />;
/**
 * The default text ends in a space on purpose: it separates the label from a time placed directly
 * after it. A translation or a clean-up that trims the space would join the two.
 */
export const HeaderTimeMsg = () => <T id="getStarted.chainLoading.headerTime" m="Time from last fetched header: " />;
export const BackBtnMsg = () => <T id="getStarted.backBtn" m="Cancel" />;
/**
 * The prefixes of the ids differ (logs, confirmSeed, createWallet, loader), although the
 * components stand together here. The id is the key of the text, so renaming one to match its
 * neighbours would detach it from any text stored under the old key.
 */
export const GoBackMsg = () => <T id="logs.goBack" m="Go back" />;
export const BackMsg = () => <T id="logs.back" m="Back" />;
export const ConfirmSeedMsg = () => <T id="confirmSeed.label" m="Confirm Seed Key" />;
export const CreateWalletMsg = () => <T id="createWallet.createWalletBtn" m="Create Wallet" />;
export const CreateNewWalletTitle = () => <T id="createWallet.title" m="Create a new wallet" />;
export const LoaderTitleMsg = () => <T id="loader.title" m="Welcome To Quelmont" />;
export const LoaderTitleMsgChooseTheWalletToAccess = () => (
  <T id="loader.title.chooseTheWallet" m="Choose The Wallet To Access" />
);

/**
 * Nothing is translated in this object: each entry only pairs an id with its default English text,
 * and whoever uses it has to turn the pair into a string. With `as const` the ids keep their
 * literal types and the entries are read-only.
 */
export const messages = {
  confirmSeedWrongWordError: {
    id: "getStarted.confirmSeed.wrongWordError",
    defaultMessage: "Some words from the seed are incorrect. Please, choose the right ones to continue.",
  },
  confirmSeedEnterAllWordsError: {
    id: "getStarted.confirmSeed.enterAllWords",
    defaultMessage: "*Please enter all words",
  },
  newSeedTabMsg: { id: "getStarted.newSeedTab", defaultMessage: "Create a New Wallet" },
  restoreTabMsg: { id: "getStarted.restore", defaultMessage: "Restore Existing Wallet" },
  trezorTabMsg: { id: "getStarted.trezor", defaultMessage: "Setup a Trezor Wallet" },
  ledgerTabMsg: { id: "getStarted.ledger", defaultMessage: "Setup a Ledger Wallet" },
  closeEditWallets: { id: "getStarted.closeEditWallets", defaultMessage: "Close" },
  editWallets: { id: "getStarted.editWallets", defaultMessage: "Edit Wallets" },
  messageWalletNamePlaceholder: { id: "createwallet.walletname.placehlder", defaultMessage: "Choose a Name" },
  messageWalletNameTooltip: {
    id: "createwallet.walletname.tooltip",
    defaultMessage:
      "The name is used to identify your wallet. Restoring a wallet does not require the name to match the previous wallet name.",
  },
  messageWalletWatchOnlyDescription: {
    id: "createwallet.watchonly.description",
    defaultMessage:
      "A watch-only wallet has limited functionality. It can only be used to view the balance and monitor transaction history. You won't be able to spend any TAV associated with this wallet.",
  },
  messageWalletMasterPubKey: { id: "createwallet.walletpubkey.placeholder", defaultMessage: "Master Pub Key" },
  messageWalletMasterPubkeyError: { id: "createwallet.walletWatchOnly.error", defaultMessage: "Invalid Master Pubkey" },
  messageWalletDupeNameError: {
    id: "createwallet.dupeWalletName.error",
    defaultMessage: "Please choose an unused wallet name",
  },
  messageDisablecointypeupgrades: {
    id: "createwallet.disablecointypeupgrades.description",
    defaultMessage: "Never upgrade from legacy to SLIP0044 coin type keys",
  },
  messageGapLimit: {
    id: "createwallet.gaplimit.description",
    defaultMessage: "Allowed unused address gap between used addresses of accounts",
  },
} as const;

/**
 * The tag is required because the link does not check whether there is a newer release; the caller
 * must render it only if there is one. The tag appears just in the tooltip: "v2.1.0" gives "New
 * version v2.1.0 available".
 */
type UpdateProps = {
  /** The newer release's tag. */ updateAvailable: string;
  /**
   * Joined with the link's own class, so a caller adds to its style and does not replace it.
   */
  className?: string;
  /**
   * Styles the content of the tooltip; the link itself is not affected.
   */
  tooltipClassName?: string;
};

/** Opens the page where a newer release can be downloaded. */
export const UpdateAvailableLink = ({ updateAvailable, className, tooltipClassName }: UpdateProps) => (
  <Tooltip
    contentClassName={tooltipClassName}
    content={
      <T
        id="getStarted.updateAvailableTooltip"
        m="New version {version} available"
        values={{ version: updateAvailable }}
      />
    }
  >
    <ExternalLink href={DOWNLOADS_PAGE} className={classNames(styles.whatsnew, className)}>
      <T id="getStarted.updateAvailable" m="Update Available" />
    </ExternalLink>
  </Tooltip>
);
