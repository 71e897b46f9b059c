/*
 * Puts a confirmation between the user and the closing of a channel. Both the text in the modal
 * and the force flag of the request come from isCooperative, so what the user confirms agrees with
 * what is requested.
 */
import { CloseChannelModalButton } from "#app/components/buttons/index.ts";
import type { LNAnyChannel } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import { useLNPage } from "../hooks/useLNPage.ts";
import { CloseChannelModalContent } from "./CloseChannelModalContent.tsx";
import { isCooperative } from "./isCooperative.ts";

type Props = { channel: LNAnyChannel; onClose?: () => void };

/** Closes a channel after a confirmation. Renders nothing for one that is closed already. */
export const CloseChannelButton = ({ channel, onClose }: Props) => {
  const { closeChannel } = useLNPage();
  // This return has to stay below the hook, since React needs the same hooks in each render. It
  // also narrows the type: the modal's content does not accept a closed channel.
  if (channel.status === "closed") return null;
  return (
    <CloseChannelModalButton
      buttonLabel={<T id="ln.channelDetails.closeChannelButton" m="Close Channel" />}
      modalTitle={<T id="ln.channelDetails.closeChannelModalTitle" m="Close Channel" />}
      modalContent={<CloseChannelModalContent channel={channel} />}
      onSubmit={() => {
        // The second argument asks for a forced close. It is true for a pending channel and for an
        // active one whose peer is offline. The result is not awaited, so onClose does not tell
        // that the close succeeded.
        closeChannel(channel.channelPoint, !isCooperative(channel));
        onClose?.();
      }}
    />
  );
};
