/*
 * Polls the logs of four programs and turns them into view data for the ones that apply at the
 * moment. useTexts reads every source, shown or not, and keeps the texts by name; useLogging
 * filters the sources by the state of the store and adds the text and the expanded flag.
 */
import { type ReactNode, useEffect, useState } from "react";
import { shallowEqual } from "react-redux";
import { wallet } from "#app/bridge.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import type { State } from "#app/store/index.ts";
import { useSelector } from "#app/store/react.ts";

type LogName = "vava" | "vavidurid" | "quelmont" | "zerira";

type Source = { name: LogName; title: ReactNode; read: () => Promise<string>; isShown: (state: State) => boolean };

/**
 * Needed for the sources that deliver bytes; the quelmont log already arrives as a string.
 */
const decoder = new TextDecoder();

const sources: readonly Source[] = [
  {
    name: "vava",
    title: <T id="help.logs.vava" m="vava" />,
    read: async () => decoder.decode(await wallet.getVavaLogs()),
    isShown: (state) => !selectors.isDaemonRemote(state),
  },
  {
    name: "vavidurid",
    title: <T id="help.logs.vavidurid" m="vavidurid" />,
    read: async () => decoder.decode(await wallet.getVaviduridLogs()),
    isShown: (state) => Boolean(selectors.getWalletReady(state)),
  },
  {
    name: "quelmont",
    title: <T id="help.logs.quelmont" m="quelmont" />,
    read: () => wallet.getQuelmontLogs(),
    isShown: () => true,
  },
  {
    name: "zerira",
    title: <T id="help.logs.zerira" m="zerira" />,
    read: async () => decoder.decode(await wallet.getZeriraLogs()),
    isShown: (state) => selectors.lnActive(state) || selectors.lnStartAttempt(state),
  },
];

const REFRESH_MS = 2000;

const noText: Record<LogName, string> = { vava: "", vavidurid: "", quelmont: "", zerira: "" };

/** The programs' latest log output, updated while it is visible. A log that can't be read keeps its last text. */
const useTexts = () => {
  const [texts, setTexts] = useState(noText);
  useEffect(() => {
    const refresh = () => {
      for (const { name, read } of sources) {
        // Returning the same object for an unchanged text lets React skip the update, which four
        // reads every two seconds would otherwise cause.
        const keep = (text: string) => setTexts((kept) => (kept[name] === text ? kept : { ...kept, [name]: text }));
        // The empty handler also prevents an unhandled rejection, and the next refresh simply
        // tries again.
        read().then(keep, () => {});
      }
    };
    // The interval waits a full period before its first call, so the first texts are requested
    // here.
    refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    return () => clearInterval(timer);
  }, []);
  return texts;
};

export const useLogging = () => {
  const texts = useTexts();
  const [expanded, setExpanded] = useState<readonly LogName[]>([]);
  // filter returns a new array each time; shallowEqual compares its items, the constant sources,
  // and so avoids a render after every store update.
  const shown = useSelector((state) => sources.filter(({ isShown }) => isShown(state)), shallowEqual);
  return shown.map(({ name, title }) => ({
    name,
    title,
    log: texts[name],
    expanded: expanded.includes(name),
    onShowLog: () => setExpanded([...expanded, name]),
    onHideLog: () => setExpanded(expanded.filter((other) => other !== name)),
  }));
};
