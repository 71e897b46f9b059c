/*
 * Displays the node that a search found: its own data first, then one panel for each of its
 * channels. A channel lists its two ends as node 1 and node 2 in a fixed way, so ChannelInfo first
 * works out which end is the node being viewed. The policies of both ends then go through one
 * table of row definitions, which keeps the two columns alike.
 */
import type { ReactNode } from "react";
import { CopyableText, ExternalLink, LabelledValues, Subtitle } from "#app/components/shared/index.ts";
import type { LNNodeInfo } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { FlatBalance } from "../../Channel/FlatBalance.tsx";
import { Panel } from "../../Frame/Frame.tsx";
import styles from "./NodeInfo.module.css";

/**
 * Taken from the type of the response, so that it follows any change there.
 */
type Channel = LNNodeInfo["channelsList"][number];
/**
 * Either end's policy can be absent. The rows work on a policy that exists, and ChannelInfo
 * handles the absent case before calling them.
 */
type Policy = NonNullable<Channel["node1Policy"]>;

/**
 * The selector yields a conversion function, which is then applied to the timestamp. Because this
 * calls a hook, it has to be rendered as a component: the policy rows return it as an element
 * instead of calling it.
 */
const UpdateDate = ({ timestamp }: { timestamp: number }) => (
  <T
    id="ln.nodeInfo.updateDate"
    m="{lastUpdate, date, medium} {lastUpdate, time, medium}"
    values={{ lastUpdate: useSelector(selectors.tsDate)(timestamp) }}
  />
);

/** A node with all its channels. */
export const NodeInfo = ({ nodeInfo: { node, totalCapacity, channelsList } }: { nodeInfo: LNNodeInfo }) => (
  <div className={styles.nodeInfo}>
    <Panel>
      <LabelledValues
        values={[
          { label: <T id="ln.nodeInfo.alias" m="Alias" />, value: node?.alias },
          {
            label: <T id="ln.nodeInfo.totalCapacity" m="Total Capacity" />,
            value: <FlatBalance amount={totalCapacity} />,
          },
          {
            label: <T id="ln.nodeInfo.lastUpdate" m="Last Update" />,
            value: <UpdateDate timestamp={node?.lastUpdate ?? 0} />,
          },
        ]}
      />
      <LabelledValues
        className={styles.publicKey}
        values={[{ label: <T id="ln.nodeInfo.pubkey" m="PubKey" />, value: node?.pubKey }]}
      />
    </Panel>
    <Subtitle title={<T id="ln.nodeInfo.channelsList" m="Channels" />} />
    {channelsList.map((channel) => (
      <ChannelInfo key={channel.channelId} channel={channel} nodeID={node?.pubKey ?? ""} />
    ))}
  </div>
);

/**
 * Each entry is one table row, and its value function runs once per end of the channel. To add a
 * row, add an entry here. The maximum is divided by 1000 to get atoms, so 5,000,000 is shown as
 * 5,000 atoms.
 */
const policyRows: { label: ReactNode; value: (policy: Policy) => ReactNode }[] = [
  {
    label: <T id="ln.nodeInfo.channel.policy.disabled" m="Chan Disabled" />,
    // React renders nothing for a boolean, so both cases are spelled out as text.
    value: ({ disabled }) =>
      disabled ? (
        <T id="ln.nodeInfo.channel.disabled.true" m="true" />
      ) : (
        <T id="ln.nodeInfo.channel.disabled.false" m="false" />
      ),
  },
  {
    label: <T id="ln.nodeInfo.channel.policy.timelock" m="Timelock Delta" />,
    value: ({ timeLockDelta }) => timeLockDelta,
  },
  {
    label: <T id="ln.nodeInfo.channel.policy.minHtlc" m="Min HTLC" />,
    value: ({ minHtlc }) => <FlatBalance amount={minHtlc} />,
  },
  {
    label: <T id="ln.nodeInfo.channel.policy.maxHtlc" m="Max HTLC" />,
    // in thousandths of an atom
    value: ({ maxHtlcMAtoms }) => <FlatBalance amount={maxHtlcMAtoms / 1000} />,
  },
  {
    label: <T id="ln.nodeInfo.channel.policy.lastUpdate" m="Last Update" />,
    value: ({ lastUpdate }) => <UpdateDate timestamp={lastUpdate} />,
  },
];

/**
 * Fills every cell of a column whose policy is absent, so the table keeps its shape.
 */
const noInfo = <T id="ln.nodeInfo.channel.policy.noInfo" m="no info" />;

/** One channel from the node's side: its own policy first. */
const ChannelInfo = ({ channel, nodeID }: { channel: Channel; nodeID: string }) => {
  const { chanPoint, capacity, lastUpdate, node1Pub, node2Pub, node1Policy, node2Policy } = channel;
  // Compares the keys to find the viewed node's end of the channel.
  const isSecond = node2Pub === nodeID;
  // All three values are switched together, as mixing them would put a policy under the wrong
  // heading. If the viewed node is B in a channel between A and B, this gives A as counterparty,
  // B's policy as own and A's as the other.
  const [counterparty, own, others] = isSecond
    ? [node1Pub, node2Policy, node1Policy]
    : [node2Pub, node1Policy, node2Policy];
  const txOutURL = useSelector(selectors.txOutURLBuilder);
  // A channel point has the form "hash:index". For "ab12:1" the hash is "ab12", the index "1" and
  // the rest is empty. The default only satisfies the type, since split with this separator
  // returns at least one element.
  const [hash = "", index, ...more] = chanPoint.split(":");
  // A link is built only from exactly two parts. "ab12" has no index and "ab12:1:2" has a part too
  // many, so both get an empty href while the text is still shown. The index is converted because
  // split yields strings.
  const href = index !== undefined && more.length === 0 ? txOutURL(hash, Number(index)) : "";
  return (
    <Panel className={styles.channel}>
      <LabelledValues
        values={[
          { label: <T id="ln.nodeInfo.channel.capacity" m="Capacity" />, value: <FlatBalance amount={capacity} /> },
          {
            label: <T id="ln.nodeInfo.channel.lastUpdate" m="Last Update" />,
            value: <UpdateDate timestamp={lastUpdate} />,
          },
        ]}
      />
      <LabelledValues
        className={styles.publicKey}
        values={[
          {
            label: <T id="ln.nodeInfo.channel.chanPoint" m="Channel Point" />,
            value: <ExternalLink href={href}>{chanPoint}</ExternalLink>,
          },
          {
            label: <T id="ln.nodeInfo.channel.otherNode" m="Counterparty" />,
            value: <CopyableText>{counterparty}</CopyableText>,
          },
        ]}
      />
      <table className={styles.policyGrid}>
        <thead>
          <tr>
            <th>
              <T id="ln.nodeInfo.channel.policy.name" m="Policy" />
            </th>
            <th>
              <T id="ln.nodeInfo.channel.policy.node" m="Node" />
            </th>
            <th>
              <T id="ln.nodeInfo.channel.policy.counterparty" m="Counterparty" />
            </th>
          </tr>
        </thead>
        <tbody>
          {policyRows.map(({ label, value }, row) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows are never reordered
            <tr key={row}>
              <th>{label}</th>
              <td>{own ? value(own) : noInfo}</td>
              <td>{others ? value(others) : noInfo}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </Panel>
  );
};
