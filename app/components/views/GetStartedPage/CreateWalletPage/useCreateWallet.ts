/*
 * Binds the loader's actions to the store's dispatch, so that the creation screens get plain
 * functions that return what the dispatch returns.
 */
import { useMemo } from "react";
import * as loader from "#app/actions/WalletLoaderActions.ts";
import { useDispatch } from "#app/store/react.ts";

/** The wallet daemon's commands for the creation screens. */
export const useCreateWallet = () => {
  const dispatch = useDispatch();
  // The same object is returned while `dispatch` stays the same, so effects can depend on it.
  return useMemo(
    () => ({
      decodeSeed: (typed: string) => dispatch(loader.decodeSeed(typed)),
      cancelCreateWallet: () => dispatch(loader.cancelCreateWallet()),
      generateSeed: () => dispatch(loader.generateSeed()),
      createWalletRequest: (...args: Parameters<typeof loader.createWalletRequest>) =>
        dispatch(loader.createWalletRequest(...args)),
      createWatchOnlyWalletRequest: (...args: Parameters<typeof loader.createWatchOnlyWalletRequest>) =>
        dispatch(loader.createWatchOnlyWalletRequest(...args)),
    }),
    [dispatch],
  );
};
