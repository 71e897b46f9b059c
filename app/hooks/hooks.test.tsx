// @vitest-environment happy-dom
import { act, cleanup, fireEvent, renderHook, waitFor } from "@testing-library/react";
import type { ReactNode } from "react";
import { afterEach, expect, it, vi } from "vitest";
import type { TicketStatus } from "#app/constants/records.ts";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { testState } from "#test/page/testState.ts";
import { useClickOutside, useFetch, useMountEffect, usePrevious, useVSP } from "./index.ts";

// Unmounts the hooks of each test, so that listeners on the shared document don't reach into the
// next one.
afterEach(cleanup);

// The value lags by one render: the first has nothing before it, and the change to "b" still shows
// "a" until the next render.
it("remembers the value of the previous render", () => {
  const { result, rerender } = renderHook(usePrevious, { initialProps: "a" });
  const seen = [result.current];
  for (const value of ["a", "b", "b"]) {
    rerender(value);
    seen.push(result.current);
  }
  expect(seen).toEqual([undefined, "a", "a", "b"]);
});

it("runs an effect once and cleans up once", () => {
  const log: string[] = [];
  // Gives every render a new function with its own name. If the hook ran its effect again for a
  // changed function, "second" would appear in the log.
  const effect = (name: string) => () => {
    log.push(name);
    return () => log.push(`${name} gone`);
  };
  const { rerender, unmount } = renderHook((name: string) => useMountEffect(effect(name) as () => void), {
    initialProps: "first",
  });
  rerender("second");
  unmount();
  expect(log).toEqual(["first", "first gone"]);
});

it("calls back for mouse presses outside of an element while it is shown", () => {
  // The menu has to be in the document, because the hook listens there and the press on the entry
  // must bubble up to it.
  const menu = document.body.appendChild(document.createElement("div"));
  const entry = menu.appendChild(document.createElement("button"));
  const onOutside = vi.fn();
  const { unmount } = renderHook(() => useClickOutside({ current: menu }, onOutside));
  fireEvent.mouseDown(entry);
  expect(onOutside).not.toHaveBeenCalled();
  fireEvent.mouseDown(document.body);
  expect(onOutside).toHaveBeenCalledOnce();
  unmount();
  // The count stays at one only if unmounting has removed the listener from the document.
  fireEvent.mouseDown(document.body);
  expect(onOutside).toHaveBeenCalledOnce();
});

it("groups unspent VSP tickets by fee status, newest first, and reuses unchanged groups", () => {
  // All tickets have the same height, so the expected order c, b, a is the reverse of their order
  // in the list.
  const ticket = (txHash: string, status: TicketStatus) =>
    ({ txHash, status, height: 1 }) as NormalizedStakeTransaction;
  const tickets = [
    ticket("a", "live"),
    ticket("b", "immature"),
    ticket("c", "unmined"),
    ticket("d", "voted"),
    ticket("e", "live"),
  ];
  // The group of status 1 also names an empty hash and one without a transaction, and both must
  // drop out. The only ticket of status 2 is voted and so no longer unspent, which leaves that
  // group empty and reports no fee error yet.
  const store = configureStore(
    testState({
      grpc: { stakeTransactions: TransactionIndex.empty<NormalizedStakeTransaction>().with(tickets) },
      vsp: { vspTickets: { 0: [], 1: ["a", "b", "c", "", "unknown"], 2: ["d"] } },
    }),
    createPageHistory(),
  );
  const wrapper = ({ children }: { children: ReactNode }) => <StoreProvider store={store}>{children}</StoreProvider>;
  const { result } = renderHook(useVSP, { wrapper });

  expect(result.current.vspTickets).toEqual({
    1: [tickets[2], tickets[1], tickets[0]].map((paid) => ({ ...paid, feeStatus: 1 })),
    2: [],
  });
  expect(result.current.hasTicketFeeError).toBe(false);

  const { vspTickets: before } = result.current;
  // Ticket "e" was in no group before. It now arrives with fee status 2, which alone must turn the
  // error flag on.
  const errored = { ...tickets[4]!, feeStatus: 2 } as const;
  act(
    () =>
      void store.dispatch({
        type: "GETVSPTICKETSTATUS_SUCCESS",
        stakeTransactions: [errored],
        recentStakeTransactions: [],
        vspTickets: { 2: ["d", "e"] },
      }),
  );
  expect(result.current.vspTickets?.[2]).toEqual([errored]);
  // Compares identity, not content: a group whose tickets did not change must stay the same array,
  // or whatever depends on it would be computed again after unrelated updates.
  expect(result.current.vspTickets?.[1]).toBe(before?.[1]);
  expect(result.current.hasTicketFeeError).toBe(true);
});

it("loads when a screen opens, shows the error, and loads again", async () => {
  const load = vi.fn(async ({ value }: { value?: string }) => {
    // Throws a plain string, which must arrive unchanged as the error in the context.
    if (value === "bad") throw "no answer";
  });
  const { result } = renderHook(() =>
    useFetch<{ value: string }>({ initial: (send) => send({ type: "FETCH", value: "bad" }), load }),
  );
  await waitFor(() => expect(result.current[0].value).toBe("failure"));
  expect(result.current[0].context.error).toBe("no answer");

  // The retry passes its own value to the loader. The state is "loading" at once, before the
  // promise settles, and success then clears the earlier error to an empty string.
  act(() => result.current[1]({ type: "RETRY", value: "good" }));
  expect(result.current[0].value).toBe("loading");
  await waitFor(() => expect(result.current[0].value).toBe("success"));
  expect(result.current[0].context.error).toBe("");
  expect(load).toHaveBeenCalledTimes(2);
});

it("ignores the late result of a request that a newer one replaced", async () => {
  // Collects the resolver of every request, so that the test decides in which order they end.
  const ends: (() => void)[] = [];
  const { result } = renderHook(() => useFetch({ load: () => new Promise<void>((resolve) => ends.push(resolve)) }));
  const send = result.current[1];
  act(() => send({ type: "FETCH" }));
  // Puts the hook into a failed state while the first promise is still pending. The retry then
  // starts a second one, so two requests are open.
  act(() => send({ type: "REJECT", error: "lost" }));
  act(() => send({ type: "RETRY" }));
  // The first request ends after its replacement has started. If its result counted, the screen
  // would show success while the second is still loading. Awaiting act lets the promise's
  // reactions run before the check.
  await act(async () => ends[0]!());
  expect(result.current[0].value).toBe("loading");
  await act(async () => ends[1]!());
  expect(result.current[0].value).toBe("success");
});
