/** The page's current route. */
import { type Bare, type Rules, slice } from "./core/slice.ts";

export type PageLocation = {
  pathname: string;
  search: string;
  hash: string;
  key: string;
  /** the keys of `search` */
  query: Record<string, string>;
};

export type NavigationKind = "PUSH" | "REPLACE" | "POP";

export type RouterState = { location: PageLocation; action: NavigationKind };

export type RouterPayloads = {
  NAVIGATE: { path: string };
  NAVIGATE_BACK: Bare;
  LOCATION_CHANGED: RouterState;
};

const start: RouterState = {
  location: { pathname: "/", search: "", hash: "", key: "default", query: {} },
  action: "POP",
};

/**
 * NAVIGATE and NAVIGATE_BACK have no rule here, so this slice's route changes only through
 * LOCATION_CHANGED, which replaces location and action together.
 */
export const router = slice({ application: start, wallet: {} }, {
  // Picking the two fields out keeps the rest of the action, such as its `type`, out of the state.
  LOCATION_CHANGED: ({ location, action }) => ({ location, action }),
} satisfies Rules<RouterState, Pick<RouterPayloads, "LOCATION_CHANGED">>);
