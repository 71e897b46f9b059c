/*
 * Shows how far the loading of tickets has come and lets the user stop or resume it. The state
 * comes from `useLoadingMoreTickets`, while the request for the next page comes from the parent as
 * `getTickets`. The text is itself a button for that request, and the round of stop and resume
 * goes through the toggle button beside it.
 */
import { useIntl } from "react-intl";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./LoadingMoreTickets.module.css";
import { useLoadingMoreTickets } from "./useLoadingMoreTickets.ts";

/**
 * `blockPerc` is a fraction, as the percent format multiplies by 100: 0.25 is displayed as 25%.
 */
type Progress = { block: number; blockPerc: number };

const DescMessage = (values: Progress) => (
  <T
    id="myTickets.loadingMoreTicketsProgressDesc"
    m="Down to block {block} ({blockPerc, number, percent})"
    values={values}
  />
);

const AscMessage = (values: Progress) => (
  <T
    id="myTickets.loadingMoreTicketsProgressAsc"
    m="Up to block {block} ({blockPerc, number, percent})"
    values={values}
  />
);

type Props = {
  className?: string;
  /** The list only shows live tickets. Hides the progress, which says little about them. */
  isLiveTickets?: boolean;
  /**
   * Requests more tickets. It is called on a click on the text, and only while no request is
   * running, so that clicks do not start a second one.
   */
  getTickets: () => unknown;
};

/** Shown at the end of an incomplete list of tickets: the progress, and a button that stops or resumes loading. */
export const LoadingMoreTicketsIndicator = ({ className, isLiveTickets, getTickets }: Props) => {
  const { formatMessage } = useIntl();
  const loading = useLoadingMoreTickets();
  const { startRequestHeight: block, currentBlockHeight: tip, ticketsFilter, stakeTransactionsCancel } = loading;
  const row = classNames(styles.loadingMoreTickets, "flex-row", className);
  // Before the first page there is nothing to report, and the empty row keeps its place. After a
  // cancellation or a failure the row is filled even without a block, since its buttons are then
  // the way to go on.
  if (block === undefined && !stakeTransactionsCancel && !loading.hasFailed) return <div className={row} />;

  // The direction decides which end counts as the start. With the tip at 1000 and block 750
  // reached, a descending list has covered 25% of the chain, an ascending one 75%. The progress is
  // left out while the tip is 0, which would be the divisor.
  const isDescending = ticketsFilter.listDirection === "desc";
  // Names what the next click does, not the present state. It serves as the tooltip and also as
  // the label for screen readers, because the button has no text.
  const toggleLabel = stakeTransactionsCancel
    ? { id: "mytickets.loadingMoreTickets.returnBtn", defaultMessage: "Return listing tickets" }
    : { id: "mytickets.loadingMoreTickets.cancelBtn", defaultMessage: "Cancel listing tickets" };
  return (
    <div className={row}>
      <span className={classNames(styles.loadingMoreTicketsIcon, stakeTransactionsCancel && styles.stopped)} />
      <div className={styles.loadingMoreTicketsInfo}>
        {stakeTransactionsCancel ? (
          <T id="myTickets.noloadingMoreTickets" m="Loading more tickets canceled" />
        ) : (
          <button type="button" onClick={() => !loading.transactionsRequestAttempt && getTickets()}>
            <T id="myTickets.loadingMoreTickets" m="Loading more tickets..." />
          </button>
        )}
        {!stakeTransactionsCancel && !isLiveTickets && block !== undefined && tip > 0 && (
          <div className={styles.loadingMoreTicketsProgressLine}>
            {isDescending ? (
              <DescMessage block={block} blockPerc={(tip - block) / tip} />
            ) : (
              <AscMessage block={block} blockPerc={block / tip} />
            )}
          </div>
        )}
      </div>
      <Tooltip content={formatMessage(toggleLabel)}>
        <button
          type="button"
          className={classNames(styles.getticketsCancelButton, stakeTransactionsCancel && styles.returnButton)}
          aria-label={formatMessage(toggleLabel)}
          onClick={loading.onToggleGetTransactions}
        />
      </Tooltip>
    </div>
  );
};
