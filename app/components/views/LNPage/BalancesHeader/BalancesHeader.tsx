/*
 * Shows how much the open channels can send and receive in total, and combines this with a
 * description to form a tab's header. Tabs supply only their description as children, as
 * AdvancedTabHeader does, so the balances look the same on each tab that uses LNTabHeader.
 */
import type { ReactNode } from "react";
import { DescriptionHeader } from "#app/components/layout/index.ts";
import { BalanceDisplay } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./BalancesHeader.module.css";

/** The total amounts that the open channels can send and receive. */
export const BalancesHeader = () => {
  // Both amounts come from a single selector. They are embedded in the sentence as elements, so a
  // translation can place them in any order; the keys identify them among the message's parts.
  const { maxOutboundAmount, maxInboundAmount } = useSelector(selectors.lnChannelBalances);
  return (
    <div className={styles.balances}>
      <T
        id="ln.header.balances"
        m="You can Send total {maxOutboundAmount} and Receive total {maxInboundAmount}"
        values={{
          maxOutboundAmount: <BalanceDisplay key="out" amount={maxOutboundAmount} />,
          maxInboundAmount: <BalanceDisplay key="in" amount={maxInboundAmount} />,
        }}
      />
    </div>
  );
};

/** A tab's description, and the balances. */
export const LNTabHeader = ({ children }: { children: ReactNode }) => (
  <DescriptionHeader
    description={
      <>
        {children}
        <BalancesHeader />
      </>
    }
  />
);
