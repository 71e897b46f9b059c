/*
 * Fills the three slots of the channel dialog from one channel: its card, its properties and a
 * close button, which a closed channel does not get. The dialog shows for as long as this is
 * mounted, so the parent ends it by no longer rendering it.
 */
import { LNChannelModal } from "#app/components/modals/index.ts";
import type { LNAnyChannel } from "#app/constants/lightning.ts";
import { ChannelCard } from "./ChannelCard.tsx";
import { ChannelProperties } from "./ChannelProperties.tsx";
import { CloseChannelButton } from "./CloseChannelButton.tsx";

/**
 * onClose is handed to the close button, which calls it once a close was requested; it may be left
 * out.
 */
type Props = { channel: LNAnyChannel; onCancelModal: () => void; onClose?: () => void };

/** The details of a channel in a dialog, with a button that closes the channel. */
export const ChannelModal = ({ channel, onCancelModal, onClose }: Props) => (
  <LNChannelModal
    show
    onCancelModal={onCancelModal}
    channelCard={<ChannelCard channel={channel} />}
    detailsTable={<ChannelProperties channel={channel} />}
    closeButton={channel.status !== "closed" && <CloseChannelButton channel={channel} onClose={onClose} />}
  />
);
