/*
 * Shows the available and the locked balance next to a chart of both. The hook delivers all
 * amounts at once: the two totals and the chart data are used directly, and the rest goes to the
 * tooltip that breaks down the locked amount. The tooltip opens from the locked figure, which can
 * take the keyboard focus for this.
 */
import { BalanceChart } from "#app/components/charts/index.ts";
import { Balance } from "#app/components/shared/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "../../HomePage.module.css";
import { AmountFigure, TabContent } from "../../TabContent/TabContent.tsx";
import { useBalance } from "./useBalance.ts";

export const BalanceTab = () => {
  // The rest in parts must contain the four amounts that LockedParts requires; a name missing from
  // the hook fails the type check.
  const { spendableTotalBalance, lockedTotalBalance, spendableAndLockedBalance, ...parts } = useBalance();
  return (
    <TabContent chart={<BalanceChart data={spendableAndLockedBalance} />}>
      <AmountFigure
        marker={styles.available}
        amount={spendableTotalBalance}
        label={<T id="home.currentTotalSpendableBalanceLabel" m="Available" />}
      />
      <Tooltip placement="right" contentClassName={styles.balanceTooltip} content={<LockedParts {...parts} />}>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: focusing it opens the tooltip */}
        <div tabIndex={0}>
          <AmountFigure
            marker={styles.locked}
            amount={lockedTotalBalance}
            label={<T id="home.currentTotalLockedBalanceLabel" m="Locked" />}
          />
        </div>
      </Tooltip>
    </TabContent>
  );
};

/**
 * Derived from the hook's result, so the amounts keep the types they have there.
 */
type Parts = Pick<
  ReturnType<typeof useBalance>,
  | "immatureRewardTotalBalance"
  | "lockedByTicketsTotalBalance"
  | "immatureStakeGenerationTotalBalance"
  | "unconfirmedTotalBalance"
>;

/**
 * Labels and amounts alternate as direct children of the grid, so each new part needs both, in
 * this order.
 */
const LockedParts = (parts: Parts) => (
  <span className={styles.lockedBalanceTooltipGrid}>
    <span>
      <T id="home.immatureRewardBalanceLabel" m="Immature Rewards" />:
    </span>
    <Balance flat amount={parts.immatureRewardTotalBalance} />
    <span>
      <T id="home.lockedByTicketsTotalBalanceLabel" m="Locked by tickets" />:
    </span>
    <Balance flat amount={parts.lockedByTicketsTotalBalance} />
    <span>
      <T id="home.immatureStakingRewardsBalanceLabel" m="Immature Staking Rewards" />:
    </span>
    <Balance flat amount={parts.immatureStakeGenerationTotalBalance} />
    <span>
      <T id="home.currentTotalUnconfirmedBalanceLabel" m="Unconfirmed" />:
    </span>
    <Balance flat amount={parts.unconfirmedTotalBalance} />
  </span>
);
