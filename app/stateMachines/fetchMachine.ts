/**
 * One screen's load: waiting for it, running, done or failed. The chart loads nothing itself: the screen that runs it
 * supplies the two entry actions, `initial` and `load`, which tell it how things went. `useFetch` does that for a screen.
 */
import { assign, setup } from "xstate";

/** `Input`: what the load needs to know. */
export type FetchEvent<Input extends object = object> =
  | ({ type: "FETCH" | "RETRY" } & Partial<Input>)
  | { type: "RESOLVE"; data?: unknown }
  | { type: "REJECT"; error?: unknown };

export const fetchMachine = setup({
  types: { context: {} as { error?: unknown }, events: {} as FetchEvent },
  actions: {
    initial: () => {},
    load: () => {},
    keepError: assign(({ event }) => ({ error: event.type === "REJECT" ? event.error : undefined })),
  },
}).createMachine({
  id: "fetch",
  context: {},
  initial: "idle",
  states: {
    idle: {
      entry: "initial",
      on: { FETCH: "loading", RESOLVE: "success", REJECT: { target: "failure", actions: "keepError" } },
    },
    loading: {
      entry: "load",
      on: {
        RESOLVE: { target: "success", actions: assign({ error: "" }) },
        REJECT: { target: "failure", actions: "keepError" },
      },
    },
    success: { on: { FETCH: "loading", REJECT: { target: "failure", actions: "keepError" } } },
    failure: { on: { RETRY: "loading" } },
  },
});
