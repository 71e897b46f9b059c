/**
 * The state machine for a screen's data: idle, loading, done or failed. It loads nothing itself: the screen provides
 * the two entry actions, `initial` and `load`, which send the result as events. `useFetch` does that for a screen.
 */
import { assign, setup } from "xstate";

/** `Input`: the parameters of the request. */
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
