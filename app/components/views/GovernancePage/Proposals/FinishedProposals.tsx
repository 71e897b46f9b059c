import { useState } from "react";
import { EyeFilterMenu, type FilterOption } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { ProposalStage } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./ProposalsList/ProposalsList.module.css";
import { ProposalsList } from "./ProposalsList/ProposalsList.tsx";

const getProposalTypes = (): FilterOption<ProposalStage>[] => [
  { key: "finishedVote", value: "finishedVote", label: <T id="proposals.statusLinks.allFinishedVote" m="All" /> },
  { key: "approvedVote", value: "approvedVote", label: <T id="proposals.statusLinks.approvedVote" m="Approved" /> },
  { key: "rejectedVote", value: "rejectedVote", label: <T id="proposals.statusLinks.rejectedVote" m="Rejected" /> },
];

/** The proposals whose vote is over: all, or those with one outcome. */
export const FinishedProposals = ({ isDarkTheme }: { isDarkTheme: boolean }) => {
  const [stage, setStage] = useState<ProposalStage>("finishedVote");
  const isAnyFinished = useSelector((state) => Boolean(selectors.finishedProposals(state)?.length));
  return (
    // each filter has its own list
    <ProposalsList key={stage} stage={stage} isDarkTheme={isDarkTheme}>
      {/* also shown above an empty list, so that the filter can be removed */}
      {isAnyFinished && (
        <div className={styles.filters}>
          <EyeFilterMenu options={getProposalTypes()} selected={stage} onChange={({ value }) => setStage(value)} />
        </div>
      )}
    </ProposalsList>
  );
};
