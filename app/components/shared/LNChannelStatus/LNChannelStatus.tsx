/*
 * Maps a channel's status to a coloured tag. Only active and pending have a case of their own;
 * every other string takes the default and shows as Closed, so a new status needs its own case.
 */
import { CHANNEL_STATUS_ACTIVE, CHANNEL_STATUS_PENDING } from "#app/constants/quelmont.ts";
import { StatusTag } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";

export const LNChannelStatus = ({ channel }: { channel: { status: string } }) => {
  switch (channel.status) {
    case CHANNEL_STATUS_ACTIVE:
      return <StatusTag type="greenCheck" text={<T id="ln.LNChannelStatus.open" m="Open" />} />;
    case CHANNEL_STATUS_PENDING:
      return <StatusTag type="bluePending" text={<T id="ln.LNChannelStatus.pending" m="Pending" />} />;
    default:
      return <StatusTag type="grayNegative" text={<T id="ln.LNChannelStatus.closed" m="Closed" />} />;
  }
};
