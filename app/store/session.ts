/**
 * The session of one open wallet.
 *
 * A session starts when a wallet opens and ends when it closes. All timers, streams and waits that were started through
 * it are cancelled at its end. A command of an ended session can neither read nor write the store: it gets a
 * `WalletClosed` error, so a late answer for one wallet never reaches the next one.
 */
import type { ShimmedError, StreamedResponse } from "#app/constants/records.ts";

/** Thrown in a command whose wallet was closed. This is no fault: the callers just stop. */
export class WalletClosed extends Error {
  constructor() {
    super("the wallet was closed");
    this.name = "WalletClosed";
  }
}

/** Cancels a timer or a subscription. Further calls have no effect. */
export type Stop = () => void;

export class Session {
  #isOpen = true;
  readonly #atEnd = new Set<Stop>();
  readonly #running = new Map<string, Promise<unknown>>();

  get isOpen(): boolean {
    return this.#isOpen;
  }

  /** Throws `WalletClosed` once the session has ended. */
  check(): void {
    if (!this.#isOpen) throw new WalletClosed();
  }

  /** Runs `work` when the session ends, unless cancelled before. */
  onEnd(work: Stop): Stop {
    this.check();
    this.#atEnd.add(work);
    return () => void this.#atEnd.delete(work);
  }

  after(pauseMs: number, work: () => unknown): Stop {
    this.check();
    const timer = setTimeout(() => {
      forget();
      work();
    }, pauseMs);
    const forget = this.onEnd(() => clearTimeout(timer));
    return () => {
      forget();
      clearTimeout(timer);
    };
  }

  every(pauseMs: number, work: () => unknown): Stop {
    this.check();
    const timer = setInterval(work, pauseMs);
    const forget = this.onEnd(() => clearInterval(timer));
    return () => {
      forget();
      clearInterval(timer);
    };
  }

  pause(pauseMs: number): Promise<void> {
    return new Promise((resolve, reject) => {
      const stop = this.after(pauseMs, () => {
        forget();
        resolve();
      });
      const forget = this.onEnd(() => {
        stop();
        reject(new WalletClosed());
      });
    });
  }

  /** Resolves or rejects like the promise, or rejects with `WalletClosed` as soon as the session ends. */
  until<T>(promise: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      promise.then(resolve, reject);
      const forget = this.onEnd(() => reject(new WalletClosed()));
      promise.then(forget, forget);
    });
  }

  /**
   * Subscribes to a stream. `end` is called once, with the error if there was one. No handler is called after the
   * session has ended.
   */
  follow<Data, Request>(
    stream: StreamedResponse<Data, Request>,
    handlers: { data?: (data: Data) => unknown; end?: (error?: ShimmedError) => unknown },
  ): StreamedResponse<Data, Request> {
    const whileOpen =
      <T extends unknown[]>(handler?: (...args: T) => unknown) =>
      (...args: T): void => {
        const handle = async () => (this.#isOpen ? handler?.(...args) : undefined);
        // handlers must not throw into the bridge, which calls them: the page logs the error instead
        handle().catch((error) => {
          if (!(error instanceof WalletClosed)) throw error;
        });
      };
    // the stream may have opened after the wallet was closed
    if (!this.#isOpen) stream.cancel();
    const forget = this.onEnd(() => stream.cancel());
    let hasEnded = false;
    const end = (error?: ShimmedError) => {
      if (hasEnded) return;
      hasEnded = true;
      forget();
      whileOpen(handlers.end)(error);
    };
    // subscribes to errors first: the stream may fail between these calls, and an "end" event follows an "error" event
    stream.on("error", end);
    stream.on("data", whileOpen(handlers.data));
    stream.on("end", () => end());
    return stream;
  }

  /** Runs `work`, or joins the run in progress with this name: both callers get its result. */
  once<T>(name: string, work: () => Promise<T>): Promise<T> {
    const running = this.#running.get(name) as Promise<T> | undefined;
    if (running) return running;
    const started = work().finally(() => this.#running.delete(name));
    this.#running.set(name, started);
    return started;
  }

  end(): void {
    if (!this.#isOpen) return;
    this.#isOpen = false;
    for (const stop of this.#atEnd) {
      try {
        stop();
      } catch (error) {
        // one failing callback must not prevent the others
        queueMicrotask(() => {
          throw error;
        });
      }
    }
    this.#atEnd.clear();
    this.#running.clear();
  }
}

/**
 * Gives each session a value of its own, created on first use:
 *
 *     const queuesOf = perSession(() => new Map<string, Promise<unknown>>());
 */
export const perSession = <Value extends object>(create: () => Value): ((session: Session) => Value) => {
  const values = new WeakMap<Session, Value>();
  return (session) => {
    const value = values.get(session) ?? create();
    values.set(session, value);
    return value;
  };
};
