import type { ReactNode } from "react";
import {
  LoadingMoreTicketsIndicator,
  NoMoreTicketsIndicator,
  NoTicketsIndicator,
} from "#app/components/indicators/index.ts";
import { Subtitle, TicketHeads, TxHistory } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import type { useReadingOn } from "#app/hooks/index.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./TicketList.module.css";

type Props = {
  title: ReactNode;
  /** The chapter of the user guide. */
  chapter: string;
  /** What narrows and sorts the list. */
  controls: ReactNode;
  /** Stands between the title and the list. */
  children?: ReactNode;
  tickets: readonly NormalizedStakeTransaction[];
  /** What stands above the columns of the rows, one for each. */
  heads: readonly ReactNode[];
  /** Below which each ticket has its page. */
  path: string;
  list: ReturnType<typeof useReadingOn>;
  isLiveTickets?: boolean;
};

/** Tickets that are read on as one scrolls, under the heads of their columns. Narrow windows have room for neither. */
export const TicketList = ({
  title,
  chapter,
  controls,
  children,
  tickets,
  heads,
  path,
  list,
  isLiveTickets,
}: Props) => {
  const tsDate = useSelector(selectors.tsDate);
  const isNarrow = useSelector(selectors.sidebarOnBottom);
  const hasTickets = tickets.length > 0;
  return (
    <div className={styles.page}>
      <Subtitle
        title={title}
        className={styles.subtitle}
        docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#${chapter}`}
      >
        <div className={styles.ticketsButtons}>{controls}</div>
      </Subtitle>
      {children}
      <div ref={list.scroller} className={styles.list} onScroll={list.look}>
        {hasTickets && !isNarrow && <TicketHeads heads={heads} />}
        <TxHistory transactions={tickets} tsDate={tsDate} overview={isNarrow} path={path} />
        {!list.isAtEnd && <LoadingMoreTicketsIndicator isLiveTickets={isLiveTickets} getTickets={list.readOn} />}
        {list.isAtEnd && (hasTickets ? <NoMoreTicketsIndicator /> : <NoTicketsIndicator />)}
      </div>
    </div>
  );
};
