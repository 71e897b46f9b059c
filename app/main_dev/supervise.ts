/**
 * One record for each program that the main process runs.
 *
 * The record is made with the start and cleared by the program's exit. Starts, stops and questions go through it: a
 * dead program never counts as running, two starts never run side by side, and nobody waits for a program that is gone.
 * What a program needs to start lies in its own module.
 */
import { type Child, startChild } from "./child.ts";

/** What a program's own module has in hand while the program runs. */
export type Run<Answer> = {
  /** Starts the process. It is part of the record from here on. */
  spawn: typeof startChild;
  /** Answers everyone who waits for this start, and everyone who asks for it later. */
  succeed: (answer: Answer) => void;
  /** Fails everyone who waits. The program may still become ready, and then answers those who ask again. */
  fail: (error: unknown) => void;
};

/** Prepares a program, starts it, and returns when it has exited. */
export type Work<Answer> = (run: Run<Answer>) => Promise<void>;

export type Program<Answer> = {
  /**
   * Gives the start's answer. A program that starts or runs for the same target is left as it is; another one is
   * stopped, and the new one started after its exit.
   */
  start: (target: string, work: Work<Answer>) => Promise<Answer>;
  /** Asks the program to stop and doesn't wait for it. Throws when it can't be asked. */
  stop: () => void;
  /** For a program that stands in the way and takes too long to stop. */
  kill: () => void;
  /** Done when a program that was asked to stop is gone; at once when there is none. */
  stopped: () => Promise<void>;
  /** Whether a start for the target would be answered by what starts or runs already. */
  isFor: (target: string) => boolean;
  /** None before the spawn, after the exit, and from the order to stop on. */
  getPid: () => number | undefined;
  /** What the running program's start answered. */
  getAnswer: () => Answer | undefined;
};

type Waiter<Answer> = { resolve: (answer: Answer) => void; reject: (error: unknown) => void };

type Start = { child?: Child; isStopped: boolean; over: Promise<void> };

type Running<Answer> = Start & { target: string; answer?: { value: Answer }; waiters: Waiter<Answer>[] };

let isClosing = false;

/** The application is about to end: what was not started yet never will be. */
export const refuseStarts = (): void => {
  isClosing = true;
};

export const refuseIfClosing = (name: string): void => {
  if (isClosing) throw new Error(`${name} was not started: Quelmont is closing`);
};

const isUsable = ({ child, isStopped }: Start) => !isStopped && (!child || (child.isAlive && !child.isStopping));

const stop = (start: Start) => {
  start.child?.stop();
  start.isStopped = true;
};

/** Stops a program that stands in the way of another. */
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
