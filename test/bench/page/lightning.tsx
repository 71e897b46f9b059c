/** The part of the Lightning screens' benchmark that runs in the page. */
import "#test/gallery/bridge.ts";
import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { SearchForNodesModal } from "#app/components/modals/index.ts";
import { ReceiveTab } from "#app/components/views/LNPage/ReceiveTab/ReceiveTab.tsx";
import { SendTab } from "#app/components/views/LNPage/SendTab/SendTab.tsx";
import type { LNGraph, LNInvoice, LNPayment } from "#app/constants/lightning.ts";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { sampleStore } from "#test/gallery/sampleWallet.ts";

const NOW = 1_790_000_000;

/** The fields of each record that the screens read. */
const historyOf = (length: number) => {
  const hashOf = (index: number) => index.toString(16).padStart(64, "0");
  const each = <Item,>(item: (index: number) => object) => Array.from({ length }, (_, index) => item(index) as Item);
  return {
    payments: each<LNPayment>((index) => ({
      paymentHash: hashOf(index),
      valueAtoms: index,
      fee: 1,
      creationDate: NOW - index,
      paymentRequest: "lnttav1",
      htlcsList: [],
    })),
    invoices: each<LNInvoice>((index) => ({
      addIndex: length - index,
      rHashHex: hashOf(index),
      value: index,
      amtPaidAtoms: 0,
      creationDate: NOW - index,
      status: "open",
    })),
    describeGraph: {
      nodeList: each<LNGraph["nodeList"][number]>((index) => ({ alias: `node ${index}`, pubKey: hashOf(index) })),
    },
  };
};

/** The time for `work`, including the layout that it causes. */
const timed = (work: () => void): number => {
  const start = performance.now();
  flushSync(work);
  document.body.getBoundingClientRect();
  return performance.now() - start;
};

const place = document.body.appendChild(document.createElement("section"));
place.style.cssText = "width: 800px; height: 700px; overflow: auto";

/** Uses a new store each time, so that no cached result helps the next round. */
const open = (history: ReturnType<typeof historyOf>, screen: ReactNode) => {
  const store = sampleStore({ ln: history });
  const root = createRoot(place);
  const ms = timed(() =>
    root.render(
      <ThemeProvider themes={{ light: {} }} defaultThemeName="light">
        <StoreProvider store={store}>
          <LocaleProvider locale={en}>
            {screen}
            <div id="modal-portal" />
          </LocaleProvider>
        </StoreProvider>
      </ThemeProvider>,
    ),
  );
  return { ms, close: () => root.unmount() };
};

const openTab = (history: ReturnType<typeof historyOf>, tab: ReactNode): number => {
  const { ms, close } = open(history, tab);
  if (!place.textContent?.includes("TAV")) throw new Error("Nothing was drawn");
  close();
  return ms;
};

const type = (field: HTMLInputElement, text: string) => {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(field, text);
  field.dispatchEvent(new Event("input", { bubbles: true }));
};

const search = (history: ReturnType<typeof historyOf>): number => {
  const { close } = open(history, <SearchForNodesModal show recentnodes={[]} />);
  const field = place.querySelector("input") as HTMLInputElement;
  // the first letter fills the cache of lower-case texts
  flushSync(() => type(field, "n"));
  const ms = timed(() => type(field, "no"));
  if (!place.textContent?.includes(`(${history.describeGraph.nodeList.length})`)) throw new Error("Nothing was found");
  close();
  return ms;
};

/** Returns the best time of several rounds for each of these lengths, measured alternately. */
const measure = (lengths: readonly number[], rounds: number) => {
  const histories = lengths.map(historyOf);
  const best = lengths.map(() => ({ send: Infinity, receive: Infinity, search: Infinity }));
  for (let round = 0; round < rounds; round++) {
    for (const [i, { payments, invoices, describeGraph }] of histories.entries()) {
      // copies the lists, so that no cached result applies, but not their records, whose garbage collection would
      // disturb the measurement
      const history = { payments: [...payments], invoices: [...invoices], describeGraph: { ...describeGraph } };
      const times = {
        send: openTab(history, <SendTab />),
        receive: openTab(history, <ReceiveTab />),
        search: search(history),
      };
      for (const work of ["send", "receive", "search"] as const) best[i]![work] = Math.min(best[i]![work], times[work]);
    }
  }
  return best;
};

export type MeasureLightning = typeof measure;

Object.assign(globalThis, { measure });
