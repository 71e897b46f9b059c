import type { ReactNode } from "react";
import {
  LoadingMoreTicketsIndicator,
  NoMoreTicketsIndicator,
  NoTicketsIndicator,
} from "#app/components/indicators/index.ts";
import { Subtitle, TicketHeads, TxHistory } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import type { useInfiniteScroll } from "#app/hooks/index.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./TicketList.module.css";

type Props = {
  title: ReactNode;
  /** The anchor of the section in the user guide. */
  chapter: string;
  /** The controls for filtering and sorting. */
  controls: ReactNode;
  /** Rendered between the title and the list. */
  children?: ReactNode;
  tickets: readonly NormalizedStakeTransaction[];
  /** The column headings. */
  heads: readonly ReactNode[];
  /** The parent route of the tickets' pages. */
  path: string;
  list: ReturnType<typeof useInfiniteScroll>;
  isLiveTickets?: boolean;
};

/** A list of tickets that loads more when the user scrolls. In a narrow window it is compact, without headings. */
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
      <div ref={list.scroller} className={styles.list} onScroll={list.onScroll}>
        {hasTickets && !isNarrow && <TicketHeads heads={heads} />}
        <TxHistory transactions={tickets} tsDate={tsDate} overview={isNarrow} path={path} />
        {!list.isAtEnd && <LoadingMoreTicketsIndicator isLiveTickets={isLiveTickets} getTickets={list.loadMore} />}
        {list.isAtEnd && (hasTickets ? <NoMoreTicketsIndicator /> : <NoTicketsIndicator />)}
      </div>
    </div>
  );
};
