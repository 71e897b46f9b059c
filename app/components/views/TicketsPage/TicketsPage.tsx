/*
 * Shows either the staking warning or the tabs, as showStakingWarning from useTicketsPage decides.
 * Accepting the warning dispatches an action, and the tabs replace it once the selector turns
 * false. Both forms show the current ticket price in a header, read from the store by
 * CurrentPrice.
 */
import {
  DescriptionHeader,
  type PageTab,
  StandaloneHeader,
  StandalonePage,
  TabbedPage,
  TitleHeader,
} from "#app/components/layout/index.ts";
import { BalanceDisplay } from "#app/components/shared/index.ts";
import { TICKET_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { useTicketsPage } from "./hooks/useTicketsPage.ts";
import { MyTickets } from "./MyTicketsTab/index.ts";
import { PurchaseTab } from "./PurchaseTab/index.ts";
import { StakingTabWarning } from "./StakingTabWarning/index.ts";
import { StatisticsTab } from "./StatisticsTab/index.ts";
import { MyVSPTickets } from "./VSPTicketsStatusTab/index.ts";

const PageHeader = () => <TitleHeader iconType={TICKET_ICON} title={<T id="tickets.title" m="Staking" />} />;

/**
 * A component of its own, so that a new price renders only this part and not the whole header. The
 * check is for undefined alone, so a price of 0 would be shown as an amount.
 */
const CurrentPrice = () => {
  const ticketPrice = useSelector(selectors.ticketPrice);
  return ticketPrice === undefined ? "…" : <BalanceDisplay amount={ticketPrice} />;
};

const TabHeader = () => (
  <DescriptionHeader
    description={
      <T
        id="tickets.description"
        m="Current Price: {ticketPrice}"
        values={{ ticketPrice: <CurrentPrice key="price" /> }}
      />
    }
  />
);

/**
 * The same text as in the tabs' headers, but in the standalone layout and with its own message
 * ids.
 */
const StakingTabWarningHeader = () => (
  <StandaloneHeader
    iconType={TICKET_ICON}
    title={<T id="tickets.warning.title" m="Staking" />}
    description={
      <T
        id="tickets.warning.description"
        m="Current Price: {ticketPrice}"
        values={{ ticketPrice: <CurrentPrice key="price" /> }}
      />
    }
  />
);

/**
 * The tabs appear in this order. Other modules repeat these paths: StatisticsTab puts its views
 * below /tickets/statistics, and TicketListPage gives /tickets/vspTicketsStatus as the parent of
 * its tickets' pages. A changed path must be changed there too.
 */
const tabs: PageTab[] = [
  {
    path: "/tickets/purchase",
    content: PurchaseTab,
    header: TabHeader,
    label: <T id="tickets.tab.purchase" m="Purchase Tickets" />,
  },
  {
    path: "/tickets/vspTicketsStatus",
    content: MyVSPTickets,
    header: TabHeader,
    label: <T id="tickets.tab.vsptickets" m="Ticket Status" />,
  },
  {
    path: "/tickets/mytickets",
    content: MyTickets,
    header: TabHeader,
    label: <T id="tickets.tab.mytickets" m="Ticket History" />,
  },
  {
    path: "/tickets/statistics",
    content: StatisticsTab,
    header: TabHeader,
    label: <T id="tickets.tab.statistics" m="Statistics" />,
  },
];

/** Staking: ticket purchases and their status, once the risks were accepted in this wallet. */
export const TicketsPage = () => {
  const { showStakingWarning, onAcceptStakingWarning } = useTicketsPage();
  // No tab is mounted before the acceptance, so the requests they make on mounting don't start
  // behind the warning.
  if (showStakingWarning) {
    return (
      <StandalonePage header={<StakingTabWarningHeader />}>
        <StakingTabWarning onAcceptCreationWarning={onAcceptStakingWarning} />
      </StandalonePage>
    );
  }
  return <TabbedPage isColumn header={<PageHeader />} tabs={tabs} />;
};
