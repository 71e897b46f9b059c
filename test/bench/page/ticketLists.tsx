/** The part of the ticket lists' benchmark that runs in the page. */
import "#test/gallery/bridge.ts";
import { chunk, range } from "es-toolkit";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { filteredTickets } from "#app/components/views/TicketsPage/MyTicketsTab/filteredTickets.ts";
import { MyTickets } from "#app/components/views/TicketsPage/MyTicketsTab/index.ts";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { StoreProvider } from "#app/store/react.ts";
import { sampleTicket } from "#test/gallery/sampleHistory.ts";
import { sampleStore } from "#test/gallery/sampleWallet.ts";

const ROUNDS = 10;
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

/** Returns a function that measures the time per ticket for adding pages and filtering after each of them. */
const searcher = (count: number) => {
  const pages = chunk(manyTickets(count), PAGE_LENGTH);
  return () => {
    const filter = { listDirection: "desc", status: "missed", vspFeeStatus: null } as const;
    let read = noTickets();
    const ms = timed(() => {
      for (const page of pages) {
        read = read.with(page);
        filteredTickets(read, filter);
      }
    });
    return ms / count;
  };
};

const measures = {
  opening: (long: number, short: number) => best(opener(long), opener(short)),
  searching: (long: number, short: number) => best(searcher(long), searcher(short)),
};

export type TicketMeasures = typeof measures;

Object.assign(globalThis, { tickets: measures });
