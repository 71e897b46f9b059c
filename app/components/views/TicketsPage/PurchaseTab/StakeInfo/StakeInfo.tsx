/*
 * Shows the wallet's staking numbers as an accordion: the header keeps the main figures in view
 * and the body adds the counts by status. One call of the hook feeds both parts, so they show the
 * same values.
 */
import { useState } from "react";
import { Subtitle, VerticalAccordion } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./StakeInfo.module.css";
import { StakeInfoDetails } from "./StakeInfoDetails.tsx";
import { StakeInfoDisplay } from "./StakeInfoDisplay.tsx";
import { useStakeInfo } from "./useStakeInfo.ts";

/** Statistics about the wallet's staking. */
export const StakeInfo = () => {
  const figures = useStakeInfo();
  const [isShowingDetails, setShowingDetails] = useState(false);
  // Comes after both hooks, since React needs the same hooks on each render.
  if (!figures.areTicketsCounted) return null;
  return (
    <>
      <Subtitle title={<T id="stake.stackingOverview" m="Staking Overview" />} />
      <VerticalAccordion
        show={isShowingDetails}
        onToggleAccordion={() => setShowingDetails(!isShowingDetails)}
        header={<StakeInfoDisplay {...figures} />}
        className={styles.accordion}
        arrowClassName={styles.accordionArrow}
        activeArrowClassName={styles.activeAccordionArrow}
      >
        <StakeInfoDetails {...figures} />
      </VerticalAccordion>
    </>
  );
};
