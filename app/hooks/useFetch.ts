import { useMachine } from "@xstate/react";
import { useRef } from "react";
import { type FetchEvent, fetchMachine } from "#app/stateMachines/fetchMachine.ts";

/**
 * Runs a state machine for fetching data, and returns its state and `send`.
 *
 * `initial` is called when the screen opens: it sends `FETCH`, or `RESOLVE` if the data are already there, or nothing
 * if the user has to start the request. `load` receives the payload of `FETCH` or `RETRY`; its promise determines the
 * next state. Only the newest request counts.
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
