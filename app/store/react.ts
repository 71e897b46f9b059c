/** The store's hooks for components, with strict types: those of `react-redux` would accept a misspelt action. */
import { type ComponentType, type ReactNode, useMemo } from "react";
import * as redux from "react-redux";
import type { Dispatch } from "./commands.ts";
import type { Store } from "./configureStore.ts";
import type { State } from "./state.ts";

export const StoreProvider = redux.Provider as unknown as ComponentType<{ store: Store; children: ReactNode }>;
export const useDispatch = redux.useDispatch as unknown as () => Dispatch;
export const useSelector = redux.useSelector.withTypes<State>();

type Commands = Record<string, (...args: never[]) => unknown>;
type Dispatched<What> = What extends (...store: never[]) => infer Result ? Result : What;
type Bound<Command> = Command extends (...args: infer Args) => infer What ? (...args: Args) => Dispatched<What> : never;

/** Functions that dispatch these commands or actions; they stay the same between renders. */
export const useCommands = <Given extends Commands>(commands: Given): { [Name in keyof Given]: Bound<Given[Name]> } => {
  const dispatch = useDispatch();
  return useMemo(
    () =>
      Object.fromEntries(
        Object.entries(commands).map(([name, command]) => [
          name,
          (...args: never[]) => dispatch(command(...args) as never),
        ]),
      ) as never,
    [dispatch, commands],
  );
};
