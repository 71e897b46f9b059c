/** What components use of the store. The types of `react-redux` would let a misspelt action pass. */
import type { ComponentType, ReactNode } from "react";
import * as redux from "react-redux";
import type { Dispatch } from "./commands.ts";
import type { Store } from "./configureStore.ts";
import type { State } from "./state.ts";

export const StoreProvider = redux.Provider as unknown as ComponentType<{ store: Store; children: ReactNode }>;
export const useDispatch = redux.useDispatch as unknown as () => Dispatch;
export const useSelector = redux.useSelector.withTypes<State>();
