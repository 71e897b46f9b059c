import type { Session } from "#app/store/index.ts";

const lines = new WeakMap<Session, Map<string, Promise<unknown>>>();

/**
 * Runs all work with the same queue name one after the other, in the order of the calls. A failure does not stop the
 * queue.
 */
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
