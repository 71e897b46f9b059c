/*
 * Draws the proposals of one stage as a scrolling list that loads page by page. useProposalsList
 * supplies the items, the loading state, the error and loadMore, and useInfiniteScroll decides
 * when to call loadMore.
 */
import type { ReactNode } from "react";
import { CivaraLoading, NoProposals } from "#app/components/indicators/index.ts";
import { LoadingError } from "#app/components/shared/index.ts";
import type { ProposalStage } from "#app/reducers/governance.ts";
import { ProposalsListItem } from "../ProposalsListItem/ProposalsListItem.tsx";
import styles from "./ProposalsList.module.css";
import { useInfiniteScroll } from "./useInfiniteScroll.ts";
import { useProposalsList } from "./useProposalsList.ts";

type Props = {
  stage: ProposalStage;
  isDarkTheme: boolean;
  /** Rendered above the proposals. */
  children?: ReactNode;
};

export const ProposalsList = ({ stage, isDarkTheme, children }: Props) => {
  const { proposals, isLoading, error, loadMore } = useProposalsList(stage);
  // The ref and the scroll handler must sit on the same element, the one that holds the items,
  // because the hook measures that element's height.
  const { scroller, onScroll } = useInfiniteScroll(loadMore);
  // The empty message needs all three conditions, otherwise a pending or failed request would look
  // like a stage without proposals.
  return (
    <div className={styles.place}>
      {/* keeps its space while the next page is loading */}
      <div ref={scroller} className={styles.proposalList} onScroll={onScroll} aria-busy={isLoading}>
        {children}
        {proposals.map((proposal) => (
          <ProposalsListItem key={proposal.token} proposal={proposal} isDarkTheme={isDarkTheme} />
        ))}
        {error && <LoadingError errorMessageDescription={error.text} reload={error.reload} />}
        {!isLoading && !error && proposals.length === 0 && <NoProposals />}
      </div>
      {isLoading && (
        <div className={styles.loadingPage}>
          <CivaraLoading />
        </div>
      )}
    </div>
  );
};
