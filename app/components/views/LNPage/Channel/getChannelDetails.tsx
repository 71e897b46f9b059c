/** The fields for a channel's details, depending on its status. */
import type { ReactNode } from "react";
import {
  CLOSETYPE_ABANDONED,
  CLOSETYPE_BREACH_CLOSE,
  CLOSETYPE_COOPERATIVE_CLOSE,
  CLOSETYPE_FUNDING_CANCELED,
  CLOSETYPE_LOCAL_FORCE_CLOSE,
  CLOSETYPE_REMOTE_FORCE_CLOSE,
} from "#app/actions/LNActions.ts";
import type { DetailsRow } from "#app/components/shared/index.ts";
import type { LNAnyChannel, LNChannel, LNClosedChannel, LNPendingChannel } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import { FlatBalance } from "./FlatBalance.tsx";

/**
 * Labels by the number of the close type. A number without an entry gives undefined, which
 * ReactNode allows, so the type checker does not point out a missing label.
 */
const closeTypes: Readonly<Record<number, ReactNode>> = {
  [CLOSETYPE_COOPERATIVE_CLOSE]: <T id="ln.closeTypeCooperative" m="Cooperative" />,
  [CLOSETYPE_LOCAL_FORCE_CLOSE]: <T id="ln.closeTypeLocalForce" m="Local Force-close" />,
  [CLOSETYPE_REMOTE_FORCE_CLOSE]: <T id="ln.closeTypeRemoteForce" m="Remote Force-close" />,
  [CLOSETYPE_BREACH_CLOSE]: <T id="ln.closeTypeBreach" m="Breach Force-close" />,
  [CLOSETYPE_FUNDING_CANCELED]: <T id="ln.closeTypeFundingCanceled" m="Funding Canceled" />,
  [CLOSETYPE_ABANDONED]: <T id="ln.closeTypeAbandoned" m="Abandoned" />,
};

/**
 * The amount is in atoms and goes to FlatBalance as it is, so callers must not convert it first.
 */
const money = (label: ReactNode, atoms: number): DetailsRow => ({ label, value: <FlatBalance amount={atoms} /> });
/**
 * A row that links to href. The value is passed whole together with the length to truncate to, so
 * callers should not shorten it themselves.
 */
const transaction = (label: ReactNode, value: string, href: string): DetailsRow => ({
  label,
  value,
  href,
  truncate: 10,
});
/**
 * A key gets no link, unlike a transaction, but is marked as copyable, since the table is told to
 * truncate it.
 */
const publicKey = (label: ReactNode, value: string): DetailsRow => ({ label, value, copyable: true, truncate: 10 });

/**
 * Rows for a channel with the status "active". That status does not mean that the peer is online:
 * this is in channel.active, which has no row here. The table gets the rows in the order of this
 * array.
 */
export const getOpenChannelDetails = (channel: LNChannel): DetailsRow[] => [
  { label: <T id="ln.openChannelDetails.chanId" m="Channel ID" />, value: channel.chanId },
  transaction(
    <T id="ln.openChannelDetails.channelPoint" m="Channel Point" />,
    channel.channelPoint,
    channel.channelPointURL,
  ),
  money(<T id="ln.openChannelDetails.commitFee" m="Commit Fee" />, channel.commitFee),
  {
    label: <T id="ln.openChannelDetails.csvDelay" m="CSV Delay" />,
    value: <T id="ln.openChannelDetails.csvDelayValue" m="{csvDelay} Blocks" values={{ csvDelay: channel.csvDelay }} />,
  },
  publicKey(<T id="ln.openChannelDetails.remotePubKey" m="Remote PubKey" />, channel.remotePubkey),
  { label: <T id="ln.openChannelDetails.numUpdates" m="Number of Updates" />, value: channel.numUpdates },
  money(<T id="ln.openChannelDetails.localChannelReserve" m="Local Reserve" />, channel.localChanReserveAtoms),
  money(<T id="ln.openChannelDetails.remoteChannelReserve" m="Remote Reserve" />, channel.remoteChanReserveAtoms),
  money(<T id="ln.openChannelDetails.unsettledBalance" m="Unsettled Balance" />, channel.unsettledBalance),
  money(<T id="ln.openChannelDetails.totalSent" m="Total Sent" />, channel.totalAtomsSent),
  money(<T id="ln.openChannelDetails.totalReceived" m="Total Received" />, channel.totalAtomsReceived),
];

/**
 * Labels by pendingStatus. The key type is a plain string, so a status without an entry compiles
 * and has to be handled where the label is looked up.
 */
const pendingTypes: Readonly<Record<string, ReactNode>> = {
  open: <T id="ln.pendingChannelDetails.typeOpen" m="Open" />,
  close: <T id="ln.pendingChannelDetails.typeClose" m="Close" />,
  forceclose: <T id="ln.pendingChannelDetails.typeForceclose" m="Force Close" />,
  waitclose: <T id="ln.pendingChannelDetails.typeWaitclose" m="Waiting Close" />,
};

/**
 * Adds the rows that depend on the kind of pending channel; those common to all pending channels
 * are in getPendingChannelDetails. The switch also narrows the type, which is what gives access to
 * fields such as closingTxid.
 */
const pendingRows = (channel: LNPendingChannel): DetailsRow[] => {
  switch (channel.pendingStatus) {
    case "open":
      return [money(<T id="ln.pendingOpenDetails.commitFee" m="Commit Fee" />, channel.commitFee)];
    case "forceclose":
      return [
        transaction(
          <T id="ln.pendingForceCloseDetails.closingTx" m="Closing Tx" />,
          channel.closingTxid,
          channel.closingTxidURL,
        ),
        money(<T id="ln.pendingForceCloseDetails.limboBalance" m="Limbo Balance" />, channel.limboBalance),
        money(<T id="ln.pendingForceCloseDetails.recoveredBalance" m="Recovered Balance" />, channel.recoveredBalance),
      ];
    // Shows the limbo balance alone, whereas a forced close also has a closing transaction and a
    // recovered balance to show.
    case "waitclose":
      return [money(<T id="ln.waitCloseDetails.limboBalance" m="Limbo Balance" />, channel.limboBalance)];
    // The status "close" ends up here, as does one that is unknown. The empty array adds nothing
    // when it is spread, so the common rows still appear.
    default:
      return [];
  }
};

export const getPendingChannelDetails = (channel: LNPendingChannel): DetailsRow[] => {
  // Without a label the whole Type row is dropped, rather than shown with an empty value. For
  // example, "open" gives four rows: type, channel point, remote key and commit fee. "forceclose"
  // gives six, "close" three, and an unknown status just the channel point and the remote key.
  const type = pendingTypes[channel.pendingStatus];
  return [
    ...(type ? [{ label: <T id="ln.pendingChannelDetails.type" m="Type" />, value: type }] : []),
    transaction(
      <T id="ln.pendingChannelDetails.channelPoint" m="Channel Point" />,
      channel.channelPoint,
      channel.channelPointURL,
    ),
    publicKey(<T id="ln.pendingChannelDetails.remotePubKey" m="Remote PubKey" />, channel.remotePubkey),
    ...pendingRows(channel),
  ];
};

/**
 * A closed channel has two transactions to link to: the channel point and the closing one. The row
 * for the close type stays even if closeTypes has no label for the number; its value is then
 * undefined.
 */
export const getClosedChannelDetails = (channel: LNClosedChannel): DetailsRow[] => [
  { label: <T id="ln.closedChannelDetails.chanId" m="Channel ID" />, value: channel.chanId },
  { label: <T id="ln.closedChannelDetails.closeType" m="Close Type" />, value: closeTypes[channel.closeType] },
  transaction(
    <T id="ln.closedChannelDetails.channelPoint" m="Channel Point" />,
    channel.channelPoint,
    channel.channelPointURL,
  ),
  transaction(
    <T id="ln.closedChannelDetails.closingTx" m="Closing Tx" />,
    channel.closingTxHash,
    channel.closingTxidURL,
  ),
  publicKey(<T id="ln.closedChannelDetails.remotePubKey" m="Remote PubKey" />, channel.remotePubkey),
];

/**
 * The status tells the members of the union apart, and each check narrows the type for the
 * function that is called. Whatever is neither active nor pending is taken as closed, so a new
 * status needs a branch of its own before the last one.
 */
export const getChannelDetails = (channel: LNAnyChannel): DetailsRow[] => {
  if (channel.status === "active") return getOpenChannelDetails(channel);
  return channel.status === "pending" ? getPendingChannelDetails(channel) : getClosedChannelDetails(channel);
};
