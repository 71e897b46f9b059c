import { useMachine } from "@xstate/react";
import { useRef } from "react";
import { type FetchEvent, fetchMachine } from "#app/stateMachines/fetchMachine.ts";

/**
 * Runs a fetch chart of the screen's own and gives its state and `send`.
 *
 * `initial` runs when the screen opens: it sends `FETCH`, or `RESOLVE` when everything is at hand, or leaves the first
 * `FETCH` to the user. `load` is given what came with `FETCH` or `RETRY`; how its promise ends is what the chart shows.
 * Only the newest load counts.
 */
export const useFetch = <Input extends object = object>({
  initial,
  load,
}: {
  initial?: (send: (event: FetchEvent<Input>) => void) => void;
  load: (input: Partial<Input>) => Promise<unknown>;
}) => {
  const newest = useRef<Promise<unknown>>(undefined);
  const [state, send] = useMachine(
    fetchMachine.provide({
      actions: {
        initial: ({ self }) => initial?.((event) => self.send(event)),
        load: ({ event, self }) => {
          const loading = load(event as Partial<Input>);
          const settle = (outcome: FetchEvent) => loading === newest.current && self.send(outcome);
          newest.current = loading;
          loading.then(
            () => settle({ type: "RESOLVE" }),
            (error) => settle({ type: "REJECT", error }),
          );
        },
      },
    }),
  );
  return [state, send as (event: FetchEvent<Input>) => void] as const;
};
