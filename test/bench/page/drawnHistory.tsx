/** The part of the transaction list's benchmark that runs in the page. */
import "#test/gallery/bridge.ts";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import TxHistory from "#app/components/shared/TxHistory/index.ts";
import { ThemeProvider } from "#app/du-do/index.ts";
import { dateToLocal } from "#app/helpers/dateFormat.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { sampleTransaction } from "#test/gallery/sampleHistory.ts";
import { sampleStore } from "#test/gallery/sampleWallet.ts";

const STEP_PX = 500;

/** The time for `work`, including the layout that it causes. */
const timed = (work: () => void): number => {
  const start = performance.now();
  work();
  document.body.getBoundingClientRect();
  return performance.now() - start;
};

type Transactions = ReturnType<typeof sampleTransaction>[];

/** Renders a history, and returns functions that can be measured. */
const openHistory = (transactions: Transactions) => {
  const store = sampleStore();
  const list = document.body.appendChild(document.createElement("section"));
  list.style.cssText = "width: 740px; height: 700px; overflow: auto";
  const root = createRoot(list);
  const show = (shown: Transactions) =>
    timed(() =>
      flushSync(() =>
        root.render(
          <ThemeProvider themes={{ light: {} }} defaultThemeName="light">
            <StoreProvider store={store}>
              <LocaleProvider locale={en}>
                <TxHistory transactions={shown} tsDate={dateToLocal} />
              </LocaleProvider>
            </StoreProvider>
          </ThemeProvider>,
        ),
      ),
    );
  return {
    draw: () => show(transactions),
    /** Adds a transaction that is newer than all others. */
    receive: () => show([sampleTransaction(0), ...transactions]),
    scroll: () =>
      timed(() => {
        const isAtEnd = list.scrollTop + list.clientHeight + STEP_PX > list.scrollHeight;
        list.scrollTop = isAtEnd ? 0 : list.scrollTop + STEP_PX;
        // dispatched here, because the browser would only do it with its next frame
        list.dispatchEvent(new Event("scroll"));
      }),
    rows: () => list.querySelectorAll("[role=link]").length,
    close: () => {
      root.unmount();
      list.remove();
    },
  };
};

/** Returns the best time of several rounds for each of these lengths, measured alternately. */
const measure = (lengths: readonly number[], rounds: number) => {
  const histories = lengths.map((length) => Array.from({ length }, (_, at) => sampleTransaction(at + 1)));
  const best = lengths.map(() => ({ draw: Infinity, scroll: Infinity, receive: Infinity }));
  for (let round = 0; round < rounds; round++) {
    for (const [i, transactions] of histories.entries()) {
      const history = openHistory(transactions);
      for (const work of ["draw", "scroll", "scroll", "scroll", "receive"] as const) {
        best[i]![work] = Math.min(best[i]![work], history[work]());
      }
      if (history.rows() === 0) throw new Error("Nothing was drawn");
      history.close();
    }
  }
  return best;
};

export type MeasureHistories = typeof measure;

Object.assign(globalThis, { measure });
