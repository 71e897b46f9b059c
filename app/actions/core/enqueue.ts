import { perSession, type Session } from "#app/store/index.ts";

/** The last task of each queue that is not empty, by the queue's name. */
const lastTasksOf = perSession(() => new Map<string, Promise<unknown>>());

/**
 * Runs all work with the same queue name one after the other, in the order of the calls. A failure does not stop the
 * queue.
 */
export const enqueue = <T>(session: Session, name: string, work: () => Promise<T>): Promise<T> => {
  const lastTasks = lastTasksOf(session);
  const result = lastTasks.get(name)?.then(work) ?? work();
  const task = result
    .catch(() => {})
    .then(() => {
      if (lastTasks.get(name) === task) lastTasks.delete(name);
    });
  lastTasks.set(name, task);
  return result;
};
