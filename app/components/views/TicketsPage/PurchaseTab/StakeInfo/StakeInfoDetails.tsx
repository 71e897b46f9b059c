/*
 * Lists six ticket counts, one row per status, as the body of the accordion. The figures arrive as
 * props from the parent's hook call, so nothing here reads the store. Each row goes through one
 * small component that sets the icon, the label and the number.
 */
import type { ReactNode } from "react";
import { FormattedNumber } from "react-intl";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./StakeInfo.module.css";
import type { StakeFigures } from "./useStakeInfo.ts";

/**
 * `icon` is a CSS class and not an element. `value` stays a plain number, because the row does the
 * formatting.
 */
type CountProps = { icon?: string; label: ReactNode; value: number };

/**
 * Formats the number by the locale of the surrounding react-intl provider. A count of zero keeps
 * its row and shows as 0.
 */
const StakeInfoTicketCount = ({ icon, label, value }: CountProps) => (
  <div className={styles.detail}>
    <span className={classNames(styles.detailIcon, icon)} />
    <span>{label}</span>
    <span className={styles.detailValue}>
      <FormattedNumber value={value} />
    </span>
  </div>
);

/** The number of the wallet's tickets by status. The message ids match those in the translations. */
export const StakeInfoDetails = (figures: StakeFigures) => (
  <div className={styles.details}>
    <StakeInfoTicketCount
      icon={styles.detailIconUnmined}
      label={<T id="stakeSPV.votedTickets" m="Own Mempool Tickets:" />}
      value={figures.ownMempoolTicketsCount}
    />
    <StakeInfoTicketCount
      icon={styles.detailIconLive}
      label={<T id="stakeSPV.revokedTickets" m="Live Tickets:" />}
      value={figures.liveTicketsCount}
    />
    <StakeInfoTicketCount
      icon={styles.detailIconExpired}
      label={<T id="stake.poolSize" m="Expired Tickets:" />}
      value={figures.expiredTicketsCount}
    />
    <StakeInfoTicketCount
      icon={styles.detailIconImmature}
      label={<T id="stakeSPV.expiredTickets" m="Immature Tickets:" />}
      value={figures.immatureTicketsCount}
    />
    <StakeInfoTicketCount
      icon={styles.detailIconVoted}
      label={<T id="stake.mempoolTickets" m="Voted Tickets:" />}
      value={figures.votedTicketsCount}
    />
    <StakeInfoTicketCount
      icon={styles.detailIconRevoked}
      label={<T id="stake.missedTickets" m="Revoked Tickets:" />}
      value={figures.revokedTicketsCount}
    />
  </div>
);
