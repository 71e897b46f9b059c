/** The part of the ticket lists' benchmark that runs in the page. */
import "#test/gallery/bridge.ts";
import { chunk, range } from "es-toolkit";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { generateStat } from "#app/actions/statistics/statCalculation.ts";
import { voteTimeStats } from "#app/actions/statistics/ticketStatistics.ts";
import { filteredTickets } from "#app/components/views/TicketsPage/MyTicketsTab/filteredTickets.ts";
import { MyTickets } from "#app/components/views/TicketsPage/MyTicketsTab/index.ts";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { StoreProvider } from "#app/store/react.ts";
import { answers } from "#test/gallery/bridge.ts";
import { sampleTicket } from "#test/gallery/sampleHistory.ts";
import { sampleStore } from "#test/gallery/sampleWallet.ts";

const ROUNDS = 40;
const PAGE_LENGTH = 500;

const manyTickets = (count: number) => range(count).map((at) => sampleTicket(at + 1, "voted"));
const noTickets = () => TransactionIndex.empty<NormalizedStakeTransaction>();

const timed = (work: () => void): number => {
  const start = performance.now();
  work();
  return performance.now() - start;
};

/** Returns the best time of several rounds for each function, measured alternately. */
const best = (long: () => number, short: () => number) => {
  const found = { long: Number.POSITIVE_INFINITY, short: Number.POSITIVE_INFINITY };
  for (let round = 0; round < ROUNDS; round++) {
    found.long = Math.min(found.long, long());
    found.short = Math.min(found.short, short());
  }
  return found;
};

/** Returns a function that measures how long the tab takes to open with loaded tickets, including its layout. */
const opener = (count: number) => {
  const stakeTransactions = noTickets().with(manyTickets(count));
  return () => {
    const getStakeTxsAux = { noMoreTransactions: true, lastTransaction: null };
    const store = sampleStore({ grpc: { stakeTransactions, getStakeTxsAux } });
    const place = document.body.appendChild(document.createElement("section"));
    place.style.height = "700px";
    const root = createRoot(place);
    const tab = (
      <ThemeProvider themes={{ light: {} }} defaultThemeName="light">
        <StoreProvider store={store}>
          <LocaleProvider locale={en}>
            <MyTickets />
          </LocaleProvider>
        </StoreProvider>
      </ThemeProvider>
    );
    const ms = timed(() => {
      flushSync(() => root.render(tab));
      place.getBoundingClientRect();
    });
    if (place.querySelectorAll("[role=link]").length === 0) throw new Error("Nothing was drawn");
    root.unmount();
    place.remove();
    return ms;
  };
};

/**
 * Returns a function that measures the time per ticket for adding pages and filtering after each of them. Short lists are
 * searched several times, because the clock is coarse.
 */
const searcher = (count: number, searches = 1) => {
  const pages = chunk(manyTickets(count), PAGE_LENGTH);
  return () => {
    const filter = { listDirection: "desc", status: "missed", vspFeeStatus: null } as const;
    const ms = timed(() => {
      for (let search = 0; search < searches; search++) {
        let read = noTickets();
        for (const page of pages) {
          read = read.with(page);
          filteredTickets(read, filter);
        }
      }
    });
    return ms / count / searches;
  };
};

/** Continues after the page has handled its waiting events. */
const nextTurn = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(undefined);
  });

/**
 * Returns the longest time for which the page can't react while it calculates the vote times, as a share of the whole
 * calculation. A wallet has one ticket in each block; answers arrive as text, like those of the bridge.
 */
const standstill = async (count: number): Promise<number> => {
  const raw = "ab".repeat(300);
  const ticketAt = (height: number) => ({
    status: "voted",
    block: { height },
    ticket: { timestamp: height, rawTx: raw },
    spender: { timestamp: 2 * height, rawTx: raw },
  });
  answers.getTickets = async (_service: never, from: number, to: number, limit: number) => {
    const text = JSON.stringify(range(from, Math.min(to + 1, from + limit)).map(ticketAt));
    await nextTurn();
    return JSON.parse(text);
  };
  const store = sampleStore({ grpc: { currentBlockHeight: count } });
  let longest = 0;
  let isRunning = true;
  const watch = async () => {
    for (let last = performance.now(); isRunning; ) {
      await nextTurn();
      const now = performance.now();
      longest = Math.max(longest, now - last);
      last = now;
    }
  };
  void watch();
  const start = performance.now();
  const { data } = await store.dispatch(generateStat({ calcFunction: voteTimeStats }));
  const whole = performance.now() - start;
  isRunning = false;
  const votes = data.reduce((sum, { series }) => sum + series.count, 0);
  if (votes !== count) throw new Error(`${votes} of ${count} votes were counted`);
  return longest / whole;
};

const measures = {
  standstill,
  opening: (long: number, short: number) => best(opener(long), opener(short)),
  searching: (long: number, short: number) => best(searcher(long), searcher(short, long / short)),
};

export type TicketMeasures = typeof measures;

Object.assign(globalThis, { tickets: measures });
