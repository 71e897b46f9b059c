/*
 * Shows a channel's details as a titled table. getChannelDetails picks the rows by the channel's
 * status, so open, pending and closed channels can all be passed.
 */
import { DetailsTable } from "#app/components/shared/index.ts";
import type { LNAnyChannel } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import { getChannelDetails } from "./getChannelDetails.tsx";

export const ChannelProperties = ({ channel, className }: { channel: LNAnyChannel; className?: string }) => (
  <DetailsTable
    className={className}
    title={<T id="ln.channelDetails.props" m="Properties" />}
    data={getChannelDetails(channel)}
  />
);
