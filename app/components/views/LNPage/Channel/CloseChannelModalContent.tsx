import { Documentation, LabelledValues } from "#app/components/shared/index.ts";
import type { LNChannel, LNPendingChannel } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./CloseChannelModalContent.module.css";
import { FlatBalance } from "./FlatBalance.tsx";
import { isCooperative } from "./isCooperative.ts";

/** The channel that is about to be closed, and the way of closing. */
export const CloseChannelModalContent = ({ channel }: { channel: LNChannel | LNPendingChannel }) => (
  <>
    {isCooperative(channel) ? (
      <T id="ln.closeChannelModal.descr" m="Attempt cooperative close of channel?" />
    ) : (
      <>
        <T id="ln.closeChannelModa.descrForce" m="Attempt forced close of the channel?" />
        <Documentation name="LNForceCloseChannelWarning" className={styles.warning} />
      </>
    )}
    <LabelledValues
      className={styles.modalChaninfo}
      values={[
        {
          label: <T id="ln.closeChannelModal.capacity" m="Capacity" />,
          value: <FlatBalance amount={channel.capacity} />,
        },
        {
          label: <T id="ln.closeChannelModal.localBalance" m="Local Balance" />,
          value: <FlatBalance amount={channel.localBalance} />,
        },
        { label: <T id="ln.closeChannelModal.node" m="Counterparty" />, value: channel.remotePubkey },
        { label: <T id="ln.closeChannelModal.channelPoint" m="Channel Point" />, value: channel.channelPoint },
      ]}
    />
  </>
);
