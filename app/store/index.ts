/**
 * The page's state and everything that changes it.
 *
 * A slice (`app/reducers/…`) declares its fields with their types and initial values, its actions with their payloads,
 * and for each action type the fields that it changes. Fields of the open wallet are listed separately, because they
 * are reset when it closes.
 *
 * A request has three actions: `…_ATTEMPT`, `…_SUCCESS` and `…_FAILED`. In a slice, `request("RENAMEACCOUNT",
 * "renameAccountRequestAttempt")` handles all three; in a command, `runRequest(dispatch, "RENAMEACCOUNT", work)`
 * dispatches them.
 *
 * A command is a function that the store runs when it is dispatched:
 *
 *     export const renameAccount =
 *       (number: number, name: string): Command =>
 *       async (dispatch, getState) => {
 *         const service = requireWalletService(getState());
 *         await runRequest(dispatch, "RENAMEACCOUNT", () => wallet.renameAccount(service, number, name));
 *       };
 *
 * A command ends when the wallet closes in which it was started: after that, `dispatch` and `getState` throw
 * `WalletClosed`, so a late answer can't change the state. Use `session`, the third argument, for timers, streams and
 * waits (`after`, `every`, `pause`, `follow`, `until`); with `session.once(name, work)`, simultaneous callers share one
 * run. Wrap a command that must continue without the wallet (starting, closing, settings, shutting down) in
 * `ofApplication`.
 *
 * `SESSION_OPENED` is dispatched before all other actions of a wallet, `SESSION_ENDED` before the first step of closing
 * it. The wallet's state can still be read until `CLOSEWALLET_SUCCESS`, `CLOSEWALLET_FAILED` or the next
 * `SESSION_OPENED`.
 *
 * Components import `useSelector` and `useDispatch` from `./react.ts`.
 */
export type { Action, ActionType, Payloads } from "./actions.ts";
export { type Command, type Dispatch, type GetState, ofApplication, type Step } from "./commands.ts";
export { configureStore, type Store } from "./configureStore.ts";
export { initialState } from "./initialState.ts";
export { createPageHistory, goBack, type PageHistory, push } from "./router.ts";
export { runRequest } from "./runRequest.ts";
export { perSession, Session, type Stop, WalletClosed } from "./session.ts";
export type { State } from "./state.ts";
