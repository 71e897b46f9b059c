/*
 * Renders the accordion's header. The first item depends on `isSPV`: unspent tickets if it is set,
 * otherwise live tickets with the mempool and immature counts beneath. The last vote has three
 * outcomes: no ticket gives "None" without a link, a ticket without `leaveTimestamp` gives "None"
 * with a link, and any other ticket gives a relative time with a link. The rewards' message places
 * the currency itself, so `Balance` is told to hide its own.
 */
import type { ReactNode } from "react";
import { FormattedNumber } from "react-intl";
import { Link } from "react-router";
import { Balance, FormattedRelative } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./StakeInfo.module.css";
import type { StakeFigures } from "./useStakeInfo.ts";

/**
 * The number of leading characters of the hash in the link's text; the link's target keeps the
 * whole hash. A hash that begins with 3fa94c07 reads "3fa94c... View →".
 */
const SHORT_HASH_LENGTH = 6;

/**
 * `foot` may be undefined or null, which is how the item for the last vote drops its link when
 * there is no ticket.
 */
type ItemProps = { label: ReactNode; value: ReactNode; foot?: ReactNode };

/**
 * Leaves out the wrapper of an absent foot, so no empty element takes up space. Pass an element or
 * nothing as the foot: React would print a bare 0 that reaches the `&&`.
 */
const StakeInfoDisplayItem = ({ label, value, foot }: ItemProps) => (
  <div className={styles.stakeInfo}>
    <div className={styles.label}>{label}</div>
    <div className={styles.value}>{value}</div>
    {foot && <div className={styles.foot}>{foot}</div>}
  </div>
);

/** The four numbers that are always visible. */
export const StakeInfoDisplay = ({ isSPV, lastVotedTicket, currencyDisplay, tsDate, ...figures }: StakeFigures) => (
  <div className={styles.area}>
    {isSPV ? (
      <StakeInfoDisplayItem
        label={<T id="stake.unspentTickets" m="Unspent Tickets" />}
        value={<FormattedNumber value={figures.unspentTicketsCount} />}
      />
    ) : (
      <StakeInfoDisplayItem
        label={<T id="stake.liveTickets" m="Live" />}
        value={<FormattedNumber value={figures.liveTicketsCount} />}
        foot={
          <T
            id="stake.liveTicketsFoot"
            m="Own Mempool: {ownMempoolTickets}       Immature: {immatureTickets }"
            values={{
              ownMempoolTickets: <FormattedNumber key="mempool" value={figures.ownMempoolTicketsCount} />,
              immatureTickets: <FormattedNumber key="immature" value={figures.immatureTicketsCount} />,
            }}
          />
        }
      />
    )}
    <StakeInfoDisplayItem
      label={<T id="stakeSPV.totalVotedTickets" m="Total Voted" />}
      value={<FormattedNumber value={figures.votedTicketsCount} />}
    />
    <StakeInfoDisplayItem
      label={<T id="stake.lastVotedTicket" m="Last Ticket Voted" />}
      value={
        lastVotedTicket?.leaveTimestamp ? (
          <FormattedRelative value={tsDate(lastVotedTicket.leaveTimestamp)} />
        ) : (
          <T id="stake.lastVotedTicket.none" m="None" />
        )
      }
      foot={
        lastVotedTicket && (
          // it is in the heading of an accordion, which must not expand on a click
          <Link to={`/transactions/history/${lastVotedTicket.txHash}`} onClick={(event) => event.stopPropagation()}>
            <T
              id="stake.lastTicketLink"
              m="{shortHash}... View →"
              values={{ shortHash: lastVotedTicket.txHash.slice(0, SHORT_HASH_LENGTH) }}
            />
          </Link>
        )
      }
    />
    <StakeInfoDisplayItem
      label={<T id="stake.totalRewards" m="Total Rewards Earned" />}
      value={
        <T
          id="stake.totalRewardsValue"
          m="{value} {currency}"
          values={{
            value: (
              <Balance
                key="value"
                flat
                hideCurrency
                noSmallAmount
                amount={figures.totalSubsidy}
                classNameWrapper={styles.balance}
              />
            ),
            currency: currencyDisplay,
          }}
        />
      }
    />
  </div>
);
