/*
 * Renders the tickets tab: a chart, and beside it two counts of tickets, each with an amount below
 * it. The hook supplies the data, the tab splits it between the chart and the figures, and small
 * helpers build the bold number and the inline balance that the translated messages embed.
 */
import type { ReactNode } from "react";
import { FormattedNumber } from "react-intl";
import { TicketChart } from "#app/components/charts/index.ts";
import { Balance } from "#app/components/shared/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import shared from "../../HomePage.module.css";
import { TabContent } from "../../TabContent/TabContent.tsx";
import styles from "./TicketsTab.module.css";
import { useTickets } from "./useTickets.ts";

export const TicketsTab = () => {
  // The rest pattern passes on whatever the hook returns besides these two fields. Until the
  // tickets are counted, only the chart is given to the tab, so no provisional zeros appear.
  const { areTicketsCounted, ticketDataChart, ...figures } = useTickets();
  return (
    <TabContent chart={<TicketChart data={ticketDataChart} />}>
      {areTicketsCounted && <TicketFigures {...figures} />}
    </TabContent>
  );
};

/**
 * Derived from the hook's result, so a field added there reaches the figures without a second
 * declaration. The two omitted names must match those taken out in TicketsTab.
 */
type Figures = Omit<ReturnType<typeof useTickets>, "areTicketsCounted" | "ticketDataChart">;

const TicketFigures = (figures: Figures) => (
  <>
    <CountFigure
      marker={shared.active}
      count={
        <T
          id="home.activeTicketsCount"
          m="{count, plural, one {{fmtCount} active and locked ticket} other {{fmtCount} active and locked tickets}}"
          values={counted(figures.activeTicketsCount)}
        />
      }
    >
      <T
        id="home.totalValueOfActiveTickets"
        m="With a total value of {value}"
        values={{ value: <InlineBalance key="value" amount={figures.totalValueOfLiveTickets} /> }}
      />
    </CountFigure>
    <CountFigure
      marker={shared.voted}
      count={
        <T
          id="home.votedTicketsCount"
          m="{count, plural, one {{fmtCount} voted ticket} other {{fmtCount} voted tickets}}"
          values={counted(figures.votedTicketsCount)}
        />
      }
    >
      <T
        id="home.earned"
        m="Earned {value} in staking rewards"
        values={{ value: <InlineBalance key="value" amount={figures.earnedStakingReward} /> }}
      />
    </CountFigure>
  </>
);

/**
 * Both values are needed: the plain number selects the plural form, the element is what the reader
 * sees. In English, 1 gives "1 voted ticket", while 0 and 2 give "tickets".
 */
const counted = (count: number) => ({
  count,
  fmtCount: (
    <strong key="count" className={styles.headerSmallBalance}>
      <FormattedNumber value={count} />
    </strong>
  ),
});

const InlineBalance = ({ amount }: { amount: number }) => (
  <Balance flat amount={amount} classNameWrapper={styles.value} />
);

type CountFigureProps = { marker?: string; count: ReactNode; children: ReactNode };

const CountFigure = ({ marker, count, children }: CountFigureProps) => (
  <div className={classNames(shared.overviewSpendableLockedWrapperArea, shared.tickets)}>
    <div className={classNames(shared.overviewBalanceSpendableLocked, marker)}>{count}</div>
    <div className={styles.overviewBalanceSpendableLockedText}>{children}</div>
  </div>
);
