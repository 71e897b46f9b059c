/*
 * Renders one list row for a transaction that opened or closed a channel, from an item that
 * `recentActivity` builds. A channel can have two rows: the transaction that matches the closing
 * hash of a closed channel shows the settled balance, any other one shows its own amount as
 * funding. A closed channel `bb:1` with the closing hash `cc` thus reads as closed for `cc`, but
 * as funding for `bb`.
 */
import { Balance, LNChannelStatus } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { ListRow } from "../ListRow/ListRow.tsx";
import type { ChannelActivity } from "./recentActivity.ts";

type Props = { activity: ChannelActivity; tsDate: (seconds: number) => Date; onClick: () => void };

/** A channel that was recently funded or closed. */
export const RecentChannelRow = ({ activity: { channel, tx, sortTs }, tsDate, onClick }: Props) => (
  <ListRow
    picture="ln-channels-icon"
    title={
      channel.status === "closed" && channel.closingTxHash === tx.txHash ? (
        <T
          id="ln.overviewTab.recentChannel.closed"
          m="Channel Closed {balance}"
          values={{ balance: <Balance key="balance" flat amount={channel.settledBalance} /> }}
        />
      ) : (
        <T
          id="ln.overviewTab.recentChannel.value"
          m="Channel Funding {balance}"
          values={{ balance: <Balance key="balance" flat amount={tx.amount} /> }}
        />
      )
    }
    id={channel.channelPoint}
    status={<LNChannelStatus channel={channel} />}
    date={
      <T
        id="ln.overviewTab.recentChannel.ts"
        m="{ts, date, medium} {ts, time, short}"
        values={{ ts: tsDate(sortTs) }}
      />
    }
    onClick={onClick}
  />
);
