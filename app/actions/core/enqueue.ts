import type { Session } from "#app/store/index.ts";

/** Wallets are opened and left one after the other, and what must not be cut off by either takes its turn there too. */
export const WALLET_CHANGES = "wallet changes";

const lines = new WeakMap<Session, Map<string, Promise<unknown>>>();

/** Does what is asked for under one name one after the other, in the order of asking. A failure holds nothing up. */
export const enqueue = <T>(session: Session, name: string, work: () => Promise<T>): Promise<T> => {
  const line = lines.get(session) ?? new Map<string, Promise<unknown>>();
  lines.set(session, line);
  const before = line.get(name);
  const turn = before ? before.then(work) : work();
  const over = turn
    .catch(() => {})
    .then(() => {
      if (line.get(name) === over) line.delete(name);
    });
  line.set(name, over);
  return turn;
};
