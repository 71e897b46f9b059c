/*
 * Chooses between two screens by whether the node is active: the tabs that work with the node, or
 * the page that starts it. The choice follows the store, so a successful start or a stop switches
 * the screen without navigation.
 */
import { type PageTab, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import { LN_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { AdvancedTab, AdvancedTabHeader } from "./AdvancedTab/AdvancedTab.tsx";
import { ChannelsTab, ChannelsTabHeader } from "./ChannelsTab/ChannelsTab.tsx";
import { ConnectPage } from "./ConnectPage/ConnectPage.tsx";
import { OverviewTab, OverviewTabHeader } from "./OverviewTab/OverviewTab.tsx";
import { ReceiveTab, ReceiveTabHeader } from "./ReceiveTab/ReceiveTab.tsx";
import { SendTab, SendTabHeader } from "./SendTab/SendTab.tsx";

const LNPageHeader = () => <TitleHeader iconType={LN_ICON} title={<T id="ln.title" m="Lightning Network" />} />;

/**
 * Defined once outside the components, so the array stays the same across renders. Each tab hands
 * over its content and header as components rather than elements, and both appear together for the
 * tab's path.
 */
const tabs: PageTab[] = [
  {
    path: "/ln/overview",
    content: OverviewTab,
    header: OverviewTabHeader,
    label: <T id="ln.tab.overview" m="Overview" />,
  },
  {
    path: "/ln/channels",
    content: ChannelsTab,
    header: ChannelsTabHeader,
    label: <T id="ln.tab.channels" m="Channels" />,
  },
  { path: "/ln/payments", content: SendTab, header: SendTabHeader, label: <T id="ln.tab.send" m="Send" /> },
  { path: "/ln/invoices", content: ReceiveTab, header: ReceiveTabHeader, label: <T id="ln.tab.receive" m="Receive" /> },
  {
    path: "/ln/advanced",
    content: AdvancedTab,
    header: AdvancedTabHeader,
    label: <T id="ln.tab.advanced" m="Advanced" />,
  },
];

/**
 * Mounted only while the node is active, so the local state of the tabs is dropped when it stops.
 */
const LNActivePage = () => <TabbedPage isColumn header={<LNPageHeader />} tabs={tabs} />;

/** The Lightning node's screens, or the page that starts the node. */
export const LNPage = () => (useSelector(selectors.lnActive) ? <LNActivePage /> : <ConnectPage />);
