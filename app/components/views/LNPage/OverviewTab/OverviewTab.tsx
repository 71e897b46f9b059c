/*
 * Shows the node's own balances, figures about the network and the latest activity, one section
 * below the other. A single hook supplies the data, and its whole result is spread into the
 * sections, each of which picks what it needs. The sections fetch no figures themselves, so they
 * always show the same state.
 */
import { SearchForNodesButton } from "#app/components/buttons/index.ts";
import { Balance, Subtitle } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { LNTabHeader } from "../BalancesHeader/BalancesHeader.tsx";
import { Column } from "../Frame/Frame.tsx";
import { Figures } from "./Figures.tsx";
import { RecentActivity } from "./RecentActivity.tsx";
import { useOverviewTab } from "./useOverviewTab.ts";

/**
 * Separate from the content because the page takes the header of a tab as its own component. It
 * doesn't depend on the data of the tab.
 */
export const OverviewTabHeader = () => (
  <LNTabHeader>
    <T id="ln.overview.description" m="Off-chain transactions using the Lightning Network." />
  </LNTabHeader>
);

/**
 * Derived from the hook, so a field that is renamed or removed there fails to compile in the
 * sections that use it.
 */
type Tab = ReturnType<typeof useOverviewTab>;

/**
 * Amounts go through `Balance` for formatting, while the number of channels is a plain count and
 * is shown as it is. The icons also serve as keys, so an added figure needs one that isn't used
 * here yet.
 */
const AccountOverview = ({ walletBalances, channelsCount, channelsCapacity }: Tab) => (
  <Figures
    figures={[
      {
        picture: "ln-confirmed-balance-icon",
        label: <T id="ln.overviewTab.accountOverview.confirmedBalance" m="Confirmed Balance" />,
        value: <Balance noSmallAmount amount={walletBalances.confirmedBalance} />,
      },
      {
        picture: "ln-unconfirmed-balance-icon",
        label: <T id="ln.overviewTab.accountOverview.unconfirmedBalance" m="Unconfirmed Balance" />,
        value: <Balance noSmallAmount amount={walletBalances.unconfirmedBalance} />,
      },
      {
        picture: "ln-total-account-balance-icon",
        label: <T id="ln.overviewTab.accountOverview.totalAccountBalance" m="Total Account Balance" />,
        value: <Balance noSmallAmount amount={walletBalances.totalBalance} />,
      },
      {
        picture: "ln-open-channels-icon",
        label: <T id="ln.overviewTab.accountOverview.openChannels" m="Open Channels" />,
        value: channelsCount,
      },
      {
        picture: "ln-capacity-icon",
        label: <T id="ln.overviewTab.accountOverview.capacity" m="Capacity" />,
        value: <Balance noSmallAmount amount={channelsCapacity} />,
      },
    ]}
  />
);

/**
 * Renders nothing, not even the heading, while there is no network information. The search for
 * nodes sits beside the node count and is therefore missing then as well; its result goes to
 * `onNodeSelected`.
 */
const NetworkStats = ({ network, recentNodes, onNodeSelected }: Tab) =>
  network && (
    <>
      <Subtitle title={<T id="ln.overviewTab.networkStats" m="Network Stats" />} />
      <Figures
        figures={[
          {
            picture: "ln-nodes-icon",
            label: (
              <>
                <T id="ln.overviewTab.networkStats.nodes" m="Nodes" />:
              </>
            ),
            value: (
              <>
                {network.numNodes}
                <SearchForNodesButton recentNodes={recentNodes} onSubmit={onNodeSelected} />
              </>
            ),
          },
          {
            picture: "ln-channels-icon",
            label: (
              <>
                <T id="ln.overviewTab.networkStats.channels" m="Channels" />:
              </>
            ),
            value: network.numChannels,
          },
          {
            picture: "ln-network-capacity-icon",
            label: (
              <>
                <T id="ln.overviewTab.networkStats.capacity" m="Capacity" />:
              </>
            ),
            value: <Balance amount={network.totalNetworkCapacity} />,
          },
        ]}
      />
    </>
  );

/** The node's balances, the network around it, and recent activity. */
export const OverviewTab = () => {
  // Called once here rather than in each section, so its state exists only once and all sections
  // render from the same result.
  const tab = useOverviewTab();
  return (
    <Column>
      <Subtitle title={<T id="ln.overviewTab.LNAccountOverview" m="LN Account Overview" />} />
      <AccountOverview {...tab} />
      <NetworkStats {...tab} />
      <RecentActivity {...tab} />
    </Column>
  );
};
