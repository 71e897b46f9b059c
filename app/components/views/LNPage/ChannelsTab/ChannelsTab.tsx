/*
 * Lays out the tab for channels: the autopilot switch and the form for a new channel on top, then
 * a filter bar and the filtered list. State and handlers come from useChannelsTab, which also does
 * the filtering, so this code just connects them to the components. A click on a row opens the
 * details of that channel, while a channel that was opened recently appears in a dialog over the
 * tab.
 */
import { useIntl } from "react-intl";
import { CardWrapper, type FilterOption } from "#app/components/buttons/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import type { LNAnyChannel } from "#app/constants/lightning.ts";
import { CHANNEL_STATUS_ACTIVE, CHANNEL_STATUS_CLOSED, CHANNEL_STATUS_PENDING } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { LNTabHeader } from "../BalancesHeader/BalancesHeader.tsx";
import { ChannelCard } from "../Channel/ChannelCard.tsx";
import { ChannelModal } from "../Channel/ChannelModal.tsx";
import { AutopilotSwitch } from "../ConnectPage/AutopilotSwitch/AutopilotSwitch.tsx";
import { FilterBar } from "../FilterBar/FilterBar.tsx";
import { Column } from "../Frame/Frame.tsx";
import { List } from "../List/List.tsx";
import styles from "./ChannelsTab.module.css";
import { NewChannel } from "./NewChannel.tsx";
import { ALL, useChannelsTab } from "./useChannelsTab.ts";

export const ChannelsTabHeader = () => (
  <LNTabHeader>
    <T id="ln.channels.description.channels" m="Open and pending channels of this LN Wallet" />
  </LNTabHeader>
);

/**
 * The options of the type filter. The type in a chosen value ends up in the stored filter, where
 * useChannelsTab compares it with the status of a channel, so these constants have to equal the
 * statuses. What the user sees as "Open" is the status "active". ALL is no status and is treated
 * separately there.
 */
const getChannelTypes = (): FilterOption<{ type: string }>[] => [
  { key: ALL, value: { type: ALL }, label: <T id="channelFilter.type.all" m="All" /> },
  {
    key: CHANNEL_STATUS_ACTIVE,
    value: { type: CHANNEL_STATUS_ACTIVE },
    label: <T id="channelFilter.type.open" m="Open" />,
  },
  {
    key: CHANNEL_STATUS_PENDING,
    value: { type: CHANNEL_STATUS_PENDING },
    label: <T id="channelFilter.type.pending" m="Pending" />,
  },
  {
    key: CHANNEL_STATUS_CLOSED,
    value: { type: CHANNEL_STATUS_CLOSED },
    label: <T id="channelFilter.type.closed" m="Closed" />,
  },
];

/** In pixels, as the style has it. */
const ROW_HEIGHT = 130;

/** Highlights channels that can send at least as much as they can receive. */
const isMostlyOwn = (channel: LNAnyChannel) =>
  channel.status !== "closed" && channel.localBalance >= channel.remoteBalance;

/** Opens channels, and lists them. */
export const ChannelsTab = () => {
  // The dialog at the end depends on tab.recentlyOpenedChannel alone: it goes away when the
  // handler clears it, or when the channel is in neither the open nor the pending list any more.
  // Rows are keyed by channel point, which stays the same when the status changes.
  const tab = useChannelsTab();
  // A placeholder has to be a plain string, so it is formatted here instead of being a T element
  // like the other texts.
  const { formatMessage } = useIntl();
  return (
    <Column>
      <Subtitle title={<T id="ln.channelsTab.createAChannel" m="Create a Channel" />} />
      <AutopilotSwitch autopilotEnabled={tab.autopilotEnabled} onChange={tab.onAutopilotChanged} />
      <NewChannel />
      <FilterBar
        title={<T id="ln.channelsTab.manageChannels" m="Manage Channels" />}
        id="filterByChannelPointInput"
        placeholder={formatMessage({
          id: "ln.channelsTab.filterByChannelPointPlaceholder",
          defaultMessage: "Filter by Channel Point",
        })}
        searchText={tab.searchText}
        onChangeSearchText={tab.onChangeSearchText}
        types={{
          options: getChannelTypes(),
          selected: tab.selectedChannelType,
          tooltip: <T id="ln.channelsTab.channelTypes.tooltip" m="Channel Type" />,
          onChange: tab.onChangeSelectedType,
        }}
      />
      <List
        items={tab.channels}
        keyOf={({ channelPoint }) => channelPoint}
        rowHeight={ROW_HEIGHT}
        row={(channel) => (
          <CardWrapper
            className={isMostlyOwn(channel) ? styles.channelBlueBorder : styles.channelGrayBorder}
            onClick={() => tab.viewChannelDetailsHandler(channel.channelPoint)}
          >
            <ChannelCard channel={channel} />
          </CardWrapper>
        )}
        emptyText={<T id="ln.channelsTab.emptyChannelList" m="No channel found" />}
      />
      {tab.recentlyOpenedChannel && (
        <ChannelModal channel={tab.recentlyOpenedChannel} onCancelModal={tab.closeRecentlyOpenedChannelModal} />
      )}
    </Column>
  );
};
