/*
 * Draws one wallet of the list as a card with its name, its badges or a given action, and its last
 * access. WalletCard builds the content once and then chooses the element around it, a button or a
 * plain box. Badges and LastAccess derive their parts from the same wallet option and keep no
 * state.
 */
import type { ReactNode } from "react";
import { type MessageDescriptor, useIntl } from "react-intl";
import { FormattedRelative } from "#app/components/shared/FormattedRelative/index.ts";
import { classNames, Icon, type IconType, Tooltip } from "#app/du-do/index.ts";
import { withVisibleLetters } from "#app/helpers/strings.ts";
import { T } from "#app/i18n/T.tsx";
import type { AvailableWalletOption } from "#app/selectors/index.ts";
import styles from "./Form.module.css";

/**
 * The order here is the order of the icons on a card. The icon also serves as the React key, so
 * two entries must not share one.
 */
const badges: readonly {
  icon: IconType;
  name: MessageDescriptor;
  /**
   * Only the truthiness of the result counts, so a flag that is undefined hides the badge just as
   * false does.
   */
  isSet: (wallet: AvailableWalletOption) => unknown;
}[] = [
  {
    icon: "privacy",
    name: { id: "walletselection.privacy", defaultMessage: "Privacy" },
    isSet: ({ value }) => value.isPrivacy,
  },
  { icon: "ln", name: { id: "walletselection.ln", defaultMessage: "Lightning" }, isSet: ({ value }) => value.isLN },
  {
    icon: "trezor",
    name: { id: "walletselection.trezor", defaultMessage: "Trezor" },
    isSet: ({ value }) => value.isTrezor,
  },
  {
    icon: "ledger",
    name: { id: "walletselection.ledger", defaultMessage: "Ledger" },
    isSet: ({ value }) => value.isLedger,
  },
  {
    icon: "watchOnly",
    name: { id: "walletselection.watchOnly", defaultMessage: "Watch Only" },
    // This flag is read from the option itself, the others from its value.
    isSet: ({ isWatchingOnly }) => isWatchingOnly,
  },
];

const Badges = ({ wallet }: { wallet: AvailableWalletOption }) => {
  const { formatMessage } = useIntl();
  // Several badges can apply at once: with isPrivacy and isTrezor set, Privacy comes first and
  // Trezor second.
  return badges
    .filter(({ isSet }) => isSet(wallet))
    .map(({ icon, name }) => (
      <Tooltip key={icon} content={formatMessage(name)}>
        <span role="img" aria-label={formatMessage(name)}>
          <Icon type={icon} width={18} />
        </span>
      </Tooltip>
    ));
};

const LastAccess = ({ wallet: { finished, lastAccess } }: { wallet: AvailableWalletOption }) => {
  // Tested first, so an unfinished wallet shows this even if it has an access time.
  if (!finished) return <T id="walletselection.setupIncomplete" m="Setup incomplete" />;
  // A missing time, or 0, leaves the place empty.
  if (!lastAccess) return null;
  return (
    <>
      <T id="walletselection.lastAccess" m="Last accessed" />:{" "}
      <FormattedRelative value={lastAccess} updateInterval={1000} />
    </>
  );
};

type Props = {
  wallet: AvailableWalletOption;
  /** Without it the card is not clickable. */
  onClick?: () => void;
  /** Replaces the icons of the wallet's type. */
  action?: ReactNode;
};

export const WalletCard = ({ wallet, onClick, action }: Props) => {
  // Built from spans, because it may end up inside a button, where HTML allows no block elements.
  // An action of null or undefined falls back to the badges.
  const content = (
    <>
      <span className={styles.gradient} style={{ background: wallet.displayWalletGradient }} />
      <span className={styles.walletIcon}>
        <Icon type="wallet" width={24} />
      </span>
      <span className={styles.displayWalletName}>{withVisibleLetters(wallet.value.wallet)}</span>
      <span className={styles.walletTypeIcons}>{action ?? <Badges wallet={wallet} />}</span>
      <span className={styles.displayWalletLastAccess}>
        <LastAccess wallet={wallet} />
      </span>
    </>
  );
  // With a handler the card is a real button, which brings keyboard focus and activation with it.
  // Without one it is a div, which can hold the action's own button; a button inside a button is
  // invalid HTML.
  return onClick ? (
    <button type="button" className={classNames(styles.displayWallet, styles.clickable)} onClick={onClick}>
      {content}
    </button>
  ) : (
    <div className={styles.displayWallet}>{content}</div>
  );
};
