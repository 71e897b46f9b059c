/**
 * What belongs to one open wallet, and ends with it.
 *
 * A session opens when a wallet opens and ends when it closes. Timers, streams and waits that go through it are dropped
 * at the end, in this one place. A command of an ended session can neither read nor write the store: its next try raises
 * `WalletClosed`, so a late answer of one wallet never reaches the next one.
 */
import type { ShimmedError, StreamedResponse } from "#app/constants/records.ts";

/** The wallet that a command belonged to is closed. No fault: whoever waits for the command just stops waiting. */
export class WalletClosed extends Error {
  constructor() {
    super("the wallet was closed");
    this.name = "WalletClosed";
  }
}

/** Stops what it was given for: a timer, or a subscription. Calling it again does nothing. */
export type Stop = () => void;

export class Session {
  #isOpen = true;
  readonly #atEnd = new Set<Stop>();
  readonly #running = new Map<string, Promise<unknown>>();

  get isOpen(): boolean {
    return this.#isOpen;
  }

  /** Raises `WalletClosed` once the session has ended. */
  check(): void {
    if (!this.#isOpen) throw new WalletClosed();
  }

  /** Runs `work` when the session ends, unless stopped before. */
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

  /** The promise's outcome, or `WalletClosed` at once when the session ends first. */
  until<T>(promise: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      promise.then(resolve, reject);
      const forget = this.onEnd(() => reject(new WalletClosed()));
      promise.then(forget, forget);
    });
  }

  /** Follows a stream until it is cancelled or the session ends; after that no handler runs. */
  follow<Data, Request>(
    stream: StreamedResponse<Data, Request>,
    handlers: { data?: (data: Data) => unknown; end?: () => unknown; error?: (error: ShimmedError) => unknown },
  ): StreamedResponse<Data, Request> {
    const whileOpen =
      <T extends unknown[]>(handler?: (...args: T) => unknown) =>
      (...args: T): void => {
        const handle = async () => (this.#isOpen ? handler?.(...args) : undefined);
        // an error stays in the page, which logs it; returned, it would go to the bridge, which called the handler
        handle().catch((error) => {
          if (!(error instanceof WalletClosed)) throw error;
        });
      };
    // it may have opened only after the wallet was closed
    if (!this.#isOpen) stream.cancel();
    const forget = this.onEnd(() => stream.cancel());
    // first: the stream may fail between these calls, and the end that follows a failure must not pass for success
    stream.on("error", (error) => {
      forget();
      whileOpen(handlers.error)(error);
    });
    stream.on("data", whileOpen(handlers.data));
    stream.on("end", () => {
      forget();
      whileOpen(handlers.end)();
    });
    return stream;
  }

  /** Does `work`, or joins the one already under way under this name: both callers get its outcome. */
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
        // one that fails must not keep the others running
        queueMicrotask(() => {
          throw error;
        });
      }
    }
    this.#atEnd.clear();
    this.#running.clear();
  }
}
