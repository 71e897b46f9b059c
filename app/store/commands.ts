/** Commands: functions that the store runs when they are dispatched. Each belongs to the session of its wallet. */
import type { Middleware } from "redux";
import type { Action, ActionType } from "./actions.ts";
import { Session, WalletClosed } from "./session.ts";
import type { State } from "./state.ts";

export type GetState = () => State;

/** A synchronous command. */
export type Step<T = void> = (dispatch: Dispatch, getState: GetState, session: Session) => T;

/** An asynchronous command. */
export type Command<T = void> = Step<Promise<T>>;

export type Dispatch = {
  <T>(command: Step<T>): T;
  (action: Action): Action;
};

const applicationCommands = new WeakSet<object>();

/**
 * Lets a command continue when the wallet closes: for closing a wallet, starting one, saving the settings and shutting
 * down. Every other command ends with the wallet in which it was started.
 */
export const ofApplication = <T>(command: Step<T>): Step<T> => {
  applicationCommands.add(command);
  return command;
};

/**
 * The actions that end the open wallet's session, and the one that starts a new session. While a wallet closes, the
 * page may still start commands for it: those end when it is closed.
 */
const successors: { [Type in ActionType]?: (application: Session) => Session } = {
  SESSION_OPENED: () => new Session(),
  SESSION_ENDED: () => new Session(),
  CLOSEWALLET_SUCCESS: (application) => application,
  CLOSEWALLET_FAILED: (application) => application,
};

export const commandMiddleware = (): Middleware<object, State, Dispatch> => (store) => (next) => {
  const application = new Session();
  let current = application;

  const run = <T>(command: Step<T>, from: Session): T => {
    const session = applicationCommands.has(command) ? application : from === application ? current : from;
    const dispatch = (what: Step<unknown> | Action) => {
      session.check();
      return typeof what === "function" ? run(what, session) : store.dispatch(what);
    };
    const getState = () => {
      session.check();
      return store.getState();
    };
    const result = command(dispatch as Dispatch, getState, session);
    // so that callers don't wait for the slow daemon of a closed wallet
    return result instanceof Promise ? (quietAtEnd(session.until(result)) as T) : result;
  };

  return (what) => {
    if (typeof what === "function") return run(what as Step<unknown>, current);
    const begin = successors[(what as Action).type];
    if (begin) {
      if (current !== application) current.end();
      current = begin(application);
    }
    return next(what);
  };
};

/** `WalletClosed` need not be caught; any other unhandled rejection is still reported. */
const quietAtEnd = (result: Promise<unknown>): Promise<unknown> => {
  const settled: Promise<unknown> = result.catch((error) => {
    if (error instanceof WalletClosed) settled.catch(() => {});
    throw error;
  });
  return settled;
};
