/** The part of the benchmark of long histories that runs in the page. Its modules access the bridge while they load. */
import { newTransactionsReceived } from "#app/actions/notifications/newTransactions.ts";
import { getTransactions } from "#app/actions/transactions/transactionPaging.ts";
import { startWalletServices } from "#app/actions/wallet/walletServices.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import type { WalletBridge } from "#app/wallet/surface.ts";
import { testState } from "#test/page/testState.ts";

export type Synchronised = { walletName: string; walletService: ClientKey; port: string; height: number };

/** Opens a page whose wallet has just synchronised. */
export const openPage = (wallet: WalletBridge, { walletName, walletService, port, height }: Synchronised) => {
  const settings = testState().settings.currentSettings;
  const store = configureStore({}, createPageHistory());
  const { dispatch } = store;
  dispatch({ type: "SETTINGS_SAVE", settings: { ...settings, network: "testnet" } });
  dispatch({ type: "SESSION_OPENED" });
  dispatch({ type: "WALLETREADY", walletName, port, hiddenAccounts: [] });
  dispatch({ type: "GETWALLETSERVICE_SUCCESS", walletService });
  dispatch({ type: "GETBESTBLOCK_SUCCESS", height });
  const isAtEnd = () => store.getState().grpc.getRegularTxsAux.noMoreTransactions;
  return {
    /** Resolves when the home screen can be shown. */
    start: () => dispatch(startWalletServices()),
    isAtEnd,
    /** Loads up to this many pages of the history. */
    load: async (pages: number) => {
      for (let i = 0; i < pages && !isAtEnd(); i++) await dispatch(getTransactions(false));
    },
    /** Handles the newest block's transactions as if they had just arrived. */
    receive: async () => {
      const { mined } = await wallet.getTransactions(walletService, height, height);
      return () => dispatch(newTransactionsReceived(mined, []));
    },
    close: () => dispatch({ type: "SESSION_ENDED" }),
  };
};
