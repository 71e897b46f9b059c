/*
 * Defines the transactions page as a list of routes with their tabs and leaves the rest to
 * TabbedPage. Each entry pairs a path with the component for its content, the one for its header
 * and a translated label, so a further tab needs only another entry.
 */
import { type PageTab, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import { TRANSACTIONS_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { ExportTab, ExportTabHeader } from "./ExportTab/index.ts";
import { HistoryTab, HistoryTabHeader } from "./HistoryTab/index.ts";
import { ReceiveTab, ReceiveTabHeader } from "./ReceiveTab/index.ts";
import { SendTab, SendTabHeader } from "./SendTab/index.ts";
import styles from "./TransactionsPage.module.css";

const PageHeader = () => (
  <TitleHeader iconType={TRANSACTIONS_ICON} title={<T id="transactions.title" m="Transactions" />} />
);

/**
 * Content and header are passed as components, not as elements, so they are created by the layout.
 * The list is built once at module level and stays the same array on each render.
 */
const tabs: PageTab[] = [
  {
    path: "/transactions/send",
    content: SendTab,
    header: SendTabHeader,
    label: <T id="transactions.tab.send" m="Send" />,
  },
  {
    path: "/transactions/receive",
    content: ReceiveTab,
    header: ReceiveTabHeader,
    label: <T id="transactions.tab.receive" m="Receive" />,
  },
  {
    path: "/transactions/history",
    content: HistoryTab,
    header: HistoryTabHeader,
    label: <T id="transactions.tab.history" m="History" />,
  },
  {
    path: "/transactions/export",
    content: ExportTab,
    header: ExportTabHeader,
    label: <T id="transactions.tab.export" m="Export" />,
  },
];

/** The tabs for sending, receiving, the history and exports. */
export const TransactionsPage = () => (
  <TabbedPage isColumn header={<PageHeader />} tabs={tabs} headerClassName={styles.header} />
);
