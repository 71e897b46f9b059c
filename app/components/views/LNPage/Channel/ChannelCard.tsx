/*
 * Draws one channel as a card: capacity, shortened channel point and status on top, balances
 * below. The status decides the lower part, and comparing it with "closed" also narrows the type,
 * so the settled and timelocked amounts are read only for closed channels. All others get a bar
 * with the local and the remote balance. The bar's maximum is the capacity and not the sum of both
 * sides: with a capacity of 100, 30 local and 60 remote, it is still 100.
 */
import { Balance, LNChannelStatus, TruncatedText } from "#app/components/shared/index.ts";
import type { LNAnyChannel } from "#app/constants/lightning.ts";
import { classNames, StatusBar } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./ChannelCard.module.css";
import { FlatBalance } from "./FlatBalance.tsx";

/**
 * The limit passed to TruncatedText for the channel point, which is too long for the card's
 * header.
 */
const POINT_LENGTH = 10;

/** A channel's status and its balance on both sides. */
export const ChannelCard = ({ channel, className }: { channel: LNAnyChannel; className?: string }) => (
  <div className={classNames(styles.channel, className)}>
    <div className={styles.header}>
      <Balance amount={channel.capacity} classNameWrapper={styles.capacity} />
      <span className={styles.point}>
        <TruncatedText text={channel.channelPoint} max={POINT_LENGTH} />
      </span>
      <LNChannelStatus channel={channel} />
    </div>
    {channel.status === "closed" ? (
      <div className={styles.peerBalances}>
        <span className={styles.peerLabel}>
          <T id="ln.channelsTab.closedChannel.settledBalance" m="Settled" />:
        </span>
        <FlatBalance amount={channel.settledBalance} />
        <span className={styles.peerLabel}>
          <T id="ln.channelsTab.closedChannel.timeLockedBalance" m="Timelocked" />:
        </span>
        <FlatBalance amount={channel.timeLockedBalance} />
      </div>
    ) : (
      <>
        <StatusBar
          layout="balance"
          showMarker={false}
          max={channel.capacity}
          renderAmount={FlatBalance}
          status={[
            {
              label: <T id="ln.channelsTab.openChannel.localBalance" m="Local" />,
              amount: channel.localBalance,
              color: "var(--accent-blue)",
            },
            {
              label: <T id="ln.channelsTab.openChannel.remoteBalance" m="Remote" />,
              amount: channel.remoteBalance,
              color: "var(--grey-7)",
            },
          ]}
        />
        <div className={styles.footer}>
          <T id="ln.channelsTab.channelCard.capacity" m="Capacity" />
        </div>
      </>
    )}
  </div>
);
