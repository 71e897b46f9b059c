/*
 * Shows one channel on a page of its own, chosen by the channel point in the route. The channel is
 * looked up again in each render, so the page follows it from pending to open to closed without a
 * change of address. The card, the properties and the close button all get the object that was
 * found, and a message takes their place if there is none.
 */
import { Navigate, useParams } from "react-router";
import { CardWithBackButton } from "#app/components/buttons/index.ts";
import { StandaloneHeader, StandalonePage } from "#app/components/layout/index.ts";
import { LN_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { BalancesHeader } from "../BalancesHeader/BalancesHeader.tsx";
import { ChannelCard } from "../Channel/ChannelCard.tsx";
import { ChannelProperties } from "../Channel/ChannelProperties.tsx";
import { CloseChannelButton } from "../Channel/CloseChannelButton.tsx";
import { Actions, Column } from "../Frame/Frame.tsx";
import { useLNPage } from "../hooks/useLNPage.ts";
import styles from "./ChannelDetailsPage.module.css";

const Header = () => (
  <StandaloneHeader
    title={<T id="ln.channeldetails.title" m="Lightning Network" />}
    description={
      <>
        <T id="ln.channeldetails.description.channels" m="Open and pending channels of this LN Wallet" />
        <BalancesHeader />
      </>
    }
    iconType={LN_ICON}
  />
);

/** Finds the channel in the route in any of the three lists, because it may move between them. */
const useChannelDetails = () => {
  const { channelPoint } = useParams();
  const { channels, pendingChannels, closedChannels } = useLNPage();
  // Asks for nothing but a channelPoint, so that one function fits the three types of channel.
  // Without the route parameter it compares with undefined and matches no channel.
  const isMeant = (channel: { channelPoint: string }) => channel.channelPoint === channelPoint;
  // The lists are tried in this order and the first match wins, so an open channel takes
  // precedence should two lists hold the same channel point. The result is undefined if none has
  // it.
  return channels.find(isMeant) ?? pendingChannels.find(isMeant) ?? closedChannels.find(isMeant);
};

/**
 * Redirecting takes both conditions: a channel that is found is still shown while the node is
 * inactive, and an unknown one on an active node gives the message. With replace, this address
 * leaves the history, so going back does not lead here and redirect again.
 */
export const ChannelDetailsPage = () => {
  const channel = useChannelDetails();
  const isNodeActive = useSelector(selectors.lnActive);
  // the lists are empty when the node has stopped: that page offers to start it again
  if (!channel && !isNodeActive) return <Navigate to="/ln/channels" replace />;
  return (
    <StandalonePage header={<Header />}>
      <Column>
        <CardWithBackButton>
          {channel ? (
            <ChannelCard channel={channel} className={styles.card} />
          ) : (
            <div className={styles.empty}>
              <T id="ln.channelsTab.emptyChannelList" m="No channel found" />
            </div>
          )}
        </CardWithBackButton>
        {channel && (
          <>
            <ChannelProperties channel={channel} className={styles.properties} />
            <Actions>
              <CloseChannelButton channel={channel} />
            </Actions>
          </>
        )}
      </Column>
    </StandalonePage>
  );
};
