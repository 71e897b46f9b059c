/*
 * Joins the three lists of channels, the stored filter and the actions into what the tab renders.
 * The filter lives in the store: a change is dispatched, and the list is computed again from the
 * new value.
 */
import { useMemo } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import {
  changeChannelFilter,
  clearRecentlyOpenedChannelNodePubkey,
  modifyAutopilotStatus,
  viewChannelDetails,
} from "#app/actions/LNActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { useListFilter } from "../hooks/useListFilter.ts";
import { useLNPage } from "../hooks/useLNPage.ts";

export const ALL = "all";

export const useChannelsTab = () => {
  const dispatch = useDispatch();
  const { channels: open, pendingChannels: pending, closedChannels: closed } = useLNPage();
  const filter = useSelector(selectors.lnChannelFilter);
  // Is matched with channel points below. As long as neither the open nor the pending list has it,
  // the result is undefined and no dialog appears.
  const opened = useSelector(selectors.lnRecentlyOpenedChannel);
  const autopilotEnabled = useSelector(selectors.lnAutopilotEnabled);
  // change is taken out to be returned as onChangeSelectedType; the rest, with the search text and
  // its handler, is spread into the result.
  const { change, ...search } = useListFilter(filter, (changed) =>
    runInBackground(dispatch(changeChannelFilter(changed))),
  );

  const channels = useMemo(() => {
    // Without a search the text is empty, which every channel point includes. Pending channels
    // come first, then open and closed ones.
    const text = filter.search?.toLowerCase() ?? "";
    return [...pending, ...open, ...closed].filter(
      ({ status, channelPoint }) =>
        (!filter.type || filter.type === ALL || filter.type === status) && channelPoint.toLowerCase().includes(text),
    );
  }, [pending, open, closed, filter]);

  return {
    ...search,
    channels,
    autopilotEnabled,
    selectedChannelType: filter.type,
    recentlyOpenedChannel: opened
      ? [...open, ...pending].find(({ channelPoint }) => channelPoint === opened)
      : undefined,
    onChangeSelectedType: change,
    // Sends the opposite of the value in this render, since the switch passes none.
    onAutopilotChanged: () => runInBackground(dispatch(modifyAutopilotStatus(!autopilotEnabled))),
    viewChannelDetailsHandler: (channelPoint: string) => dispatch(viewChannelDetails(channelPoint)),
    closeRecentlyOpenedChannelModal: () => dispatch(clearRecentlyOpenedChannelNodePubkey()),
  };
};
