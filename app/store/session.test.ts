/*
 * Checks that commands and sessions stop with their wallet, using real stores. The first group
 * dispatches commands, ends or replaces the session while they wait, and then lets the answer
 * arrive. The second group takes a session out of the store and calls its timers, streams and
 * shared runs directly. Promises that are settled by hand and a fake stream let each test choose
 * the order of events.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { StreamedResponse } from "#app/constants/records.ts";
import { type Command, configureStore, createPageHistory, ofApplication, type Session, WalletClosed } from "./index.ts";

/**
 * Without `SESSION_OPENED`, commands would run in the application's session, which the middleware
 * doesn't end.
 */
const storeWithWallet = () => {
  const store = configureStore({}, createPageHistory());
  store.dispatch({ type: "SESSION_OPENED" });
  return store;
};

/**
 * A promise with its resolver outside. The executor runs at once, so `answer` is already the real
 * resolver when it is returned.
 */
const answerLater = () => {
  let answer = (_: number) => {};
  const answered = new Promise<number>((resolve) => {
    answer = resolve;
  });
  return { answered, answer };
};

/**
 * Keeps one handler for each event, so a test can fire events by calling `handlers`. Cancelling
 * calls the error handler synchronously, so a session that cancels the stream gets an error event
 * while it is still ending.
 */
const fakeStream = () => {
  const handlers: Record<string, (value?: unknown) => unknown> = {};
  const stream = {
    on: (event: string, handler: (value?: unknown) => unknown) => {
      handlers[event] = handler;
    },
    cancel: vi.fn(() => handlers.error?.({ toString: () => "1 CANCELLED: Cancelled on client" })),
  } as unknown as StreamedResponse<number>;
  return { stream, handlers };
};

const setHeight =
  (answered: Promise<number>): Command =>
  async (dispatch) => {
    // The answer is awaited before `dispatch` is called, so the session is checked only after the
    // answer has arrived. This makes the command a late writer.
    dispatch({ type: "GETBESTBLOCK_SUCCESS", height: await answered });
  };

describe("a command", () => {
  it("cannot write to the store once its wallet is closed, also when another one is open", async () => {
    const store = storeWithWallet();
    const { answered, answer } = answerLater();
    const late = store.dispatch(setHeight(answered));
    store.dispatch({ type: "SESSION_ENDED" });
    store.dispatch({ type: "SESSION_OPENED" });
    answer(7);
    await expect(late).rejects.toThrow(WalletClosed);
    expect(store.getState().grpc.currentBlockHeight).toBe(0);
  });

  it("cannot read the next wallet's state, nor start commands in it", async () => {
    const store = storeWithWallet();
    const { answered, answer } = answerLater();
    const started = vi.fn(async () => {});
    const reads = store.dispatch(async (_, getState) => {
      await answered;
      return getState();
    });
    const starts = store.dispatch(async (dispatch) => {
      await answered;
      await dispatch(started);
    });
    // Opening the next wallet is enough to end the former session, even without `SESSION_ENDED`.
    store.dispatch({ type: "SESSION_OPENED" });
    answer(1);
    await expect(reads).rejects.toThrow(WalletClosed);
    await expect(starts).rejects.toThrow(WalletClosed);
    // The nested `dispatch` checks the session before it runs anything, so the inner command isn't
    // even called.
    expect(started).not.toHaveBeenCalled();
  });

  it("belongs to the wallet of the command that started it", async () => {
    const store = storeWithWallet();
    const { answered, answer } = answerLater();
    // The outer command is synchronous and only hands on the inner promise. The inner command gets
    // the session of the outer one, not whichever is current later.
    const outer = store.dispatch((dispatch) => dispatch(setHeight(answered)));
    store.dispatch({ type: "SESSION_OPENED" });
    answer(7);
    await expect(outer).rejects.toThrow(WalletClosed);
  });

  it("that is started while its wallet closes ends when it is closed", async () => {
    const store = storeWithWallet();
    // From here to `CLOSEWALLET_SUCCESS`, an interim session is current. The command below starts
    // in it and is therefore rejected when closing is complete.
    store.dispatch({ type: "SESSION_ENDED" });
    const { answered, answer } = answerLater();
    const late = store.dispatch(setHeight(answered));
    store.dispatch({ type: "CLOSEWALLET_SUCCESS" });
    answer(7);
    await expect(late).rejects.toThrow(WalletClosed);

    const { answered: next, answer: answerNext } = answerLater();
    // With no wallet, the application's session is current. Opening a wallet doesn't end that one,
    // so this command may still write its height of 8.
    const betweenWallets = store.dispatch(setHeight(next));
    store.dispatch({ type: "SESSION_OPENED" });
    answerNext(8);
    await betweenWallets;
    expect(store.getState().grpc.currentBlockHeight).toBe(8);
  });

  it("rejects when its wallet closes, though the daemon has not answered", async () => {
    const store = storeWithWallet();
    // This promise never settles: the rejection can only come from the end of the session.
    const waiting = store.dispatch(setHeight(new Promise(() => {})));
    store.dispatch({ type: "SESSION_ENDED" });
    await expect(waiting).rejects.toThrow(WalletClosed);
  });

  it("of the application continues, and starts further commands in the wallet that is open by then", async () => {
    const store = storeWithWallet();
    const { answered, answer } = answerLater();
    let inner: Session | undefined;
    const restart = ofApplication(async (dispatch) => {
      dispatch({ type: "SESSION_ENDED" });
      await answered;
      dispatch({ type: "SESSION_OPENED" });
      // A command started from an application command runs in the session that is current at that
      // moment, here the one just opened. The `SESSION_ENDED` at the end of the test therefore
      // closes it.
      dispatch((_dispatch, _getState, session) => {
        inner = session;
      });
      dispatch({ type: "GETBESTBLOCK_SUCCESS", height: 9 });
    });
    const done = store.dispatch(restart);
    answer(1);
    await done;
    expect(store.getState().grpc.currentBlockHeight).toBe(9);
    expect(inner?.isOpen).toBe(true);
    store.dispatch({ type: "SESSION_ENDED" });
    expect(inner?.isOpen).toBe(false);
  });

  it("that is not awaited ends without a report when its wallet closes, but another failure is reported", async () => {
    const reported: unknown[] = [];
    const listeners = process.listeners("unhandledRejection");
    // The test runner's own listeners would also see the deliberate failure, so they are set aside
    // here and put back in `finally`.
    process.removeAllListeners("unhandledRejection");
    process.on("unhandledRejection", (reason) => reported.push(reason));
    try {
      const store = storeWithWallet();
      const { answered, answer } = answerLater();
      store.dispatch(setHeight(answered));
      store.dispatch({ type: "SESSION_ENDED" });
      answer(7);
      store.dispatch(async () => {
        throw new Error("a fault");
      });
      // Node reports unhandled rejections only after the pending microtasks, so the test waits for
      // a real timer.
      await new Promise((resolve) => setTimeout(resolve, 10));
      expect(reported).toEqual([new Error("a fault")]);
    } finally {
      process.removeAllListeners("unhandledRejection");
      for (const listener of listeners) process.on("unhandledRejection", listener);
    }
  });
});

describe("a session", () => {
  let session: Session;
  // The store is shared by the tests of this group; opening a session before each test ends the
  // one left by the test before.
  const store = storeWithWallet();

  beforeEach(() => {
    vi.useFakeTimers();
    store.dispatch({ type: "SESSION_OPENED" });
    // A synchronous command's result is returned as it is, which hands the test the current
    // session.
    session = store.dispatch((_dispatch, _getState, own) => own);
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it("clears its timers and rejects pending waits when it ends", async () => {
    const work = vi.fn();
    session.after(5000, work);
    session.every(1000, work);
    const waits = [session.pause(5000), session.until(new Promise(() => {}))];
    vi.advanceTimersByTime(1500);
    // After 1500 ms, only the interval has fired, once at 1000 ms; the timeout is due at 5000 ms.
    expect(work).toHaveBeenCalledTimes(1);
    session.end();
    vi.advanceTimersByTime(60_000);
    expect(work).toHaveBeenCalledTimes(1);
    for (const wait of waits) await expect(wait).rejects.toThrow(WalletClosed);
    expect(() => session.after(1, work)).toThrow(WalletClosed);
    expect(vi.getTimerCount()).toBe(0);
    // `after` throws directly, but `pause` calls it inside a promise executor, which turns the
    // same error into a rejection.
    await expect(session.pause(1)).rejects.toThrow(WalletClosed);
  });

  it("cancels its streams, and ignores their late events", () => {
    const { stream, handlers } = fakeStream();
    const data = vi.fn();
    const end = vi.fn();
    session.follow(stream, { data, end });
    handlers.data?.(1);
    session.end();
    handlers.data?.(2);
    expect(stream.cancel).toHaveBeenCalledOnce();
    expect(data.mock.calls).toEqual([[1]]);
    // The session is marked as closed before it cancels the stream, so the error event that this
    // causes doesn't reach `end`.
    expect(end).not.toHaveBeenCalled();

    expect(() => session.follow(stream, { data })).toThrow(WalletClosed);
    // Following a stream in an ended session cancels the stream first and then throws, hence the
    // second call.
    expect(stream.cancel).toHaveBeenCalledTimes(2);
  });

  it("reports the end of a failed stream once, with its error", () => {
    const { stream, handlers } = fakeStream();
    const end = vi.fn();
    session.follow(stream, { end });
    handlers.error?.("14 UNAVAILABLE");
    handlers.end?.();
    // The "end" event after the error is ignored; otherwise there would be a second call with
    // `undefined`.
    expect(end.mock.calls).toEqual([["14 UNAVAILABLE"]]);
  });

  it("lets a second caller join running work, and starts the work again afterwards", async () => {
    const { answered, answer } = answerLater();
    const work = vi.fn(() => answered);
    const both = Promise.all([session.once("load", work), session.once("load", work)]);
    answer(3);
    expect(await both).toEqual([3, 3]);
    expect(work).toHaveBeenCalledTimes(1);
    // The name is freed before the shared promise settles, so this call finds no run in progress.
    await session.once("load", work);
    expect(work).toHaveBeenCalledTimes(2);
  });
});
