/**
 * The page's route: navigation is dispatched like any other action, and every change of the history updates the store.
 */

import { UNSAFE_createMemoryHistory as createMemoryHistory } from "react-router";
import type { Middleware } from "redux";
import type { RouterPayloads, RouterState } from "#app/reducers/router.ts";

/** The members of the history that the store uses; the page's router uses the same history. */
export type PageHistory = ReturnType<typeof createMemoryHistory>;

/** With `v5Compat`, listeners are called for every navigation, not only for back and forward. */
export const createPageHistory = (first = "/"): PageHistory =>
  createMemoryHistory({ initialEntries: [first], v5Compat: true });

export const push = (path: string) => ({ type: "NAVIGATE", path }) as const;
export const goBack = () => ({ type: "NAVIGATE_BACK" }) as const;

export const routerState = ({ location, action }: Pick<PageHistory, "location" | "action">): RouterState => {
  const { pathname, search, hash, key } = location;
  return { location: { pathname, search, hash, key, query: Object.fromEntries(new URLSearchParams(search)) }, action };
};

export const routerMiddleware =
  (history: PageHistory): Middleware =>
  () =>
  (next) =>
  (what) => {
    const { type, path } = what as { type: string } & RouterPayloads["NAVIGATE"];
    if (type === "NAVIGATE") history.push(path);
    else if (type === "NAVIGATE_BACK") history.go(-1);
    return next(what);
  };
