/*
 * Shows TxHistory with transactions, with tickets, as a short overview and with a very long list.
 * The rows are built once at load by the sample builders, and the lists share one store through a
 * single StoreProvider.
 */
import TxHistory from "#app/components/shared/TxHistory/index.ts";
import { dateToLocal } from "#app/helpers/dateFormat.ts";
import { StoreProvider } from "#app/store/react.ts";
import { Sample } from "#test/gallery/Sample.tsx";
import { sampleTicket, sampleTransaction } from "#test/gallery/sampleHistory.ts";
import { sampleStore } from "#test/gallery/sampleWallet.ts";

/**
 * The number tells the samples apart, and the second argument names what departs from the
 * builder's defaults; entries 2 and 3 are plain ones.
 */
const transactions = [
  sampleTransaction(1, { isPending: true }),
  sampleTransaction(2),
  sampleTransaction(3),
  sampleTransaction(4, { mixedTx: true }),
  sampleTransaction(5, { selfTx: true }),
  sampleTransaction(6, { txDirection: "ticketfee", txAccountNameDebited: "mixed", txAccountNameCredited: "default" }),
  sampleTransaction(7, { txType: "coinbase", txDirection: "received" }),
];

/**
 * Runs through the ticket states, with "voted" twice: number 6 as the builder makes it and number
 * 9 with its type fields set to a vote.
 */
const tickets = [
  sampleTicket(1, "unmined", { isPending: true }),
  sampleTicket(2, "immature", { feeStatus: 0 }),
  sampleTicket(3, "live", { feeStatus: 3 }),
  sampleTicket(4, "live"),
  sampleTicket(5, "missed"),
  sampleTicket(6, "voted"),
  sampleTicket(7, "expired"),
  sampleTicket(8, "revoked"),
  sampleTicket(9, "voted", { txType: "vote", type: 2 }),
];

/**
 * Numbers run from 0 to 99,999. Building this at module level keeps the cost out of rendering and
 * hands TxHistory the same array on each render.
 */
const long = Array.from({ length: 100_000 }, (_, at) => sampleTransaction(at));

const store = sampleStore();

export const title = "History";

/**
 * The overview lists use a limit of 6, below both lengths, 7 transactions and 9 tickets. The long
 * list sits in a box 300 pixels high that scrolls by itself.
 */
export default () => (
  <StoreProvider store={store}>
    <Sample title="Transactions" wide stacked>
      <div style={{ maxWidth: 740 }}>
        <TxHistory transactions={transactions} tsDate={dateToLocal} />
      </div>
    </Sample>
    <Sample title="Tickets" wide stacked>
      <div style={{ maxWidth: 740 }}>
        <TxHistory transactions={tickets} tsDate={dateToLocal} />
      </div>
    </Sample>
    <Sample title="Recent transactions and tickets" wide top>
      <div>
        <TxHistory transactions={transactions} limit={6} tsDate={dateToLocal} overview />
      </div>
      <div>
        <TxHistory transactions={tickets} limit={6} tsDate={dateToLocal} overview />
      </div>
    </Sample>
    <Sample title="A hundred thousand transactions" wide stacked>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a scroll area must be reachable by keyboard */}
      <section aria-label="Long list" tabIndex={0} style={{ maxWidth: 740, height: 300, overflow: "auto" }}>
        <TxHistory transactions={long} tsDate={dateToLocal} />
      </section>
    </Sample>
  </StoreProvider>
);
