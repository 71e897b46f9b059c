import { combineReducers, configureStore as createStore, type Middleware, type Reducer, Tuple } from "@reduxjs/toolkit";
import { slices } from "#app/reducers/index.ts";
import { commandMiddleware, type Dispatch, type GetState } from "./commands.ts";
import { type PageHistory, routerMiddleware, routerState } from "./router.ts";
import type { State } from "./state.ts";

export type Store = { dispatch: Dispatch; getState: GetState; subscribe: (listener: () => void) => () => void };

type FailureListener = (type: string, error: unknown) => void;

/** Logs the error of every failed action, since not all of them change the state or show a notice. */
const failureMiddleware =
  (onFailure: FailureListener): Middleware =>
  () =>
  (next) =>
  (action) => {
    const { type, error } = action as { type: string; error?: unknown };
    if (error && /_(FAILED|FAILURE|ERROR)(_|$)/.test(type)) onFailure(type, error);
    return next(action);
  };

/** The page's only store. The page's router uses the same `history`. */
export const configureStore = (
  initialState: Partial<State>,
  history: PageHistory,
  onFailure: FailureListener = () => {},
): Store => {
  const store = createStore({
    reducer: combineReducers(slices) as unknown as Reducer<State>,
    preloadedState: { ...initialState, router: routerState(history) } as State,
    middleware: () => new Tuple(commandMiddleware(), failureMiddleware(onFailure), routerMiddleware(history)),
    // the Redux inspector would show streams, callbacks and credentials
    devTools: false,
  }) as unknown as Store;
  history.listen(({ location, action }) =>
    store.dispatch({ type: "LOCATION_CHANGED", ...routerState({ location, action }) }),
  );
  return store;
};
