/**
 * Keeps one record for each program that the main process runs.
 *
 * The record is created with the start and cleared when the program exits. All starts, stops and status checks use it:
 * an exited program never counts as running, two starts never run at the same time, and nobody waits for a program that
 * has exited. The details of each start are in the program's own module.
 */
import { type Child, startChild } from "./child.ts";

/** The functions that a program's own module uses while the program runs. */
export type Run<Answer> = {
  /** Starts the process, and stores it in the record. */
  spawn: typeof startChild;
  /** Resolves this start for all its callers, and for those who call later. */
  succeed: (answer: Answer) => void;
  /** Rejects the start for all waiting callers. The program may still become ready, and then resolves later calls. */
  fail: (error: unknown) => void;
};

/** Prepares a program, starts it, and returns when it has exited. */
export type Work<Answer> = (run: Run<Answer>) => Promise<void>;

export type Program<Answer> = {
  /**
   * Returns the result of the start. A program that starts or runs for the same target is reused; another one is
   * stopped, and the new one started after its exit.
   */
  start: (target: string, work: Work<Answer>) => Promise<Answer>;
  /** Asks the program to stop without waiting for it. Throws when it can't be asked. */
  stop: () => void;
  /** Kills the process at once, for example when it takes too long to stop. */
  kill: () => void;
  /** Resolves when a program that was asked to stop has exited; immediately when there is none. */
  stopped: () => Promise<void>;
  /** Whether a start for this target would reuse the current program. */
  isFor: (target: string) => boolean;
  /** Undefined before the spawn, after the exit, and once the program was told to stop. */
  getPid: () => number | undefined;
  /** The result of the running program's start. */
  getAnswer: () => Answer | undefined;
};

type Waiter<Answer> = { resolve: (answer: Answer) => void; reject: (error: unknown) => void };

type Start = { child?: Child; isStopped: boolean; over: Promise<void> };

type Running<Answer> = Start & { target: string; answer?: { value: Answer }; waiters: Waiter<Answer>[] };

let areStartsRefused = false;

/** Called when the application exits: prevents every further start. */
export const refuseStarts = (): void => {
  areStartsRefused = true;
};

/** Whether the application is stopping its programs. */
export const isClosing = (): boolean => areStartsRefused;

export const refuseIfClosing = (name: string): void => {
  if (isClosing()) throw new Error(`${name} was not started: Quelmont is closing`);
};

const isUsable = ({ child, isStopped }: Start) => !isStopped && (!child || (child.isAlive && !child.isStopping));

const stop = (start: Start) => {
  start.child?.stop();
  start.isStopped = true;
};

/** Stops a program that another start has to replace. */
const end = (start: Start) => {
  try {
    stop(start);
  } catch {
    start.child?.kill();
  }
  return start.over;
};

export const supervise = <Answer>(name: string): Program<Answer> => {
  let current: Running<Answer> | undefined;

  const run = async (running: Running<Answer>, former: Running<Answer> | undefined, work: Work<Answer>) => {
    const refuseIfStopped = () => {
      refuseIfClosing(name);
      if (running.isStopped) throw new Error(`${name} was stopped before it started`);
    };
    const fail = (error: unknown) => {
      for (const { reject } of running.waiters.splice(0)) reject(error);
    };
    try {
      if (former) await end(former);
      refuseIfStopped();
      await work({
        spawn: (...args) => {
          refuseIfStopped();
          running.child = startChild(...args);
          return running.child;
        },
        succeed: (value) => {
          running.answer = { value };
          for (const { resolve } of running.waiters.splice(0)) resolve(value);
        },
        fail,
      });
      fail(new Error(`${name} exited before it was ready`));
    } catch (error) {
      fail(error);
      if (running.child?.isAlive) {
        running.child.kill();
        await running.child.exited;
      }
    }
    if (current === running) current = undefined;
  };

  const wait = ({ answer, waiters }: Running<Answer>) =>
    new Promise<Answer>((resolve, reject) => {
      if (answer) resolve(answer.value);
      else waiters.push({ resolve, reject });
    });

  const isFor = (target: string) => current?.target === target && isUsable(current);

  return {
    isFor,
    start: (target, work) => {
      if (current && isFor(target)) return wait(current);
      const former = current;
      const running: Running<Answer> = { target, waiters: [], isStopped: false, over: Promise.resolve() };
      const answer = wait(running);
      current = running;
      running.over = run(running, former, work);
      return answer;
    },
    stop: () => {
      if (current) stop(current);
    },
    kill: () => current?.child?.kill(),
    stopped: async () => {
      if (current && !isUsable(current)) await current.over;
    },
    getPid: () => (current?.child && isUsable(current) ? current.child.pid : undefined),
    getAnswer: () => (current && isUsable(current) ? current.answer?.value : undefined),
  };
};
