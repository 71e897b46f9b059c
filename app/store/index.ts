/**
 * The page's state and everything that changes it.
 *
 * A slice (`app/reducers/…`) is a table: its fields with their types and first values, those of the open wallet apart,
 * and one row per action type that gives the fields to change. What an action carries is declared beside the rows.
 *
 * A request has three actions. `request("RENAMEACCOUNT", "renameAccountRequestAttempt", { error: "renameAccountError"
 * })` writes their rows; `runRequest(dispatch, "RENAMEACCOUNT", work)` dispatches them before and after the work of a
 * command.
 *
 * A command is a function that the store runs when it is dispatched:
 *
 *
 *     export const renameAccount = (number: number, name: string): Command => async (dispatch, getState, session) => {
 *       await runRequest(dispatch, "RENAMEACCOUNT", () => wallet.renameAccount(walletService(getState()), number,
 *       name));
 *     };
 *
 * It ends with the wallet that it was started in: after that `dispatch` and `getState` raise `WalletClosed`, so its
 * late answer is written nowhere. Timers, streams and waits go through `session` (`after`, `every`, `pause`, `follow`,
 * `until`), and `session.once(name, work)` lets a second caller join the first. A command that must outlive the wallet
 * (starting, closing, settings, shutting down) is wrapped in `ofApplication`. `SESSION_OPENED` comes before a wallet's
 * first own action, `SESSION_ENDED` before the first step of closing it; its state stays readable for those steps,
 * until `CLOSEWALLET_SUCCESS`, `CLOSEWALLET_FAILED` or the next `SESSION_OPENED`.
 *
 * Components take `useSelector` and `useDispatch` from `./react.ts`.
 */
export type { Action, ActionType, Payloads } from "./actions.ts";
export { type Command, type Dispatch, type GetState, ofApplication, type Step } from "./commands.ts";
export { configureStore, type Store } from "./configureStore.ts";
export { initialState } from "./initialState.ts";
export { createPageHistory, goBack, type PageHistory, push, replace } from "./router.ts";
export { runRequest } from "./runRequest.ts";
export { Session, type Stop, WalletClosed } from "./session.ts";
export type { State } from "./state.ts";
