/** Moves coins between the wallet's accounts and the Lightning wallet's own, and lists its transactions. */
import { ln, wallet } from "#app/bridge.ts";
import { currentBlockHeight, requireDecodeMessageService, requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest, type Step } from "#app/store/index.ts";
import { unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { runChange } from "../core/runChange.ts";
import { holdWalletOpen } from "../core/walletChanges.ts";
import { updateFundsLater } from "./nodeBalances.ts";
import { requireClient } from "./nodeClients.ts";
import { loading } from "./nodeData.ts";

/** Sends coins to a new address, which shows whether they were sent if the answer is lost. */
const payNewAddress =
  (address: string, pay: () => Promise<unknown>): Command =>
  async (_dispatch, getState, session) => {
    const client = requireClient(getState());
    const height = currentBlockHeight(getState());
    await runChange(session, pay, async () => {
      const recent = await ln.getTransactions(client, height, -1);
      return recent.find(({ destAddressesList }) => destAddressesList.includes(address));
    });
  };

/**
 * Sends an account's coins to the Lightning wallet, in atoms. The wallet stays open from the user's confirmation until
 * they are sent.
 */
export const fundWallet =
  (amount: number, accountNumber: number, passphrase: string): Command =>
  (dispatch) => {
    const funding = dispatch(fund(amount, accountNumber, passphrase, () => dispatch(holdWalletOpen(funding))));
    return funding;
  };

const fund =
  (amount: number, accountNumber: number, passphrase: string, onAccepted: () => void): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    try {
      const destination = await ln.newAddress(client);
      const service = requireWalletService(getState());
      const outputs = [{ destination, amount }];
      const { unsignedTransaction } = await wallet.constructTransaction(service, accountNumber, 0, outputs);
      const decoder = requireDecodeMessageService(getState());
      const sign = () => wallet.signTransaction(service, decoder, unsignedTransaction, onAccepted);
      const { transaction } = await dispatch(unlockAcctAndExecFn(passphrase, [accountNumber], sign));
      await dispatch(payNewAddress(destination, () => wallet.publishTransaction(service, transaction)));
      dispatch({ type: "LNWALLET_FUNDWALLET_SUCCESS" });
      dispatch(updateFundsLater());
    } catch (error) {
      dispatch({ type: "LNWALLET_FUNDWALLET_FAILED", error });
      throw error;
    }
  };

/** Sends the Lightning wallet's coins to an account, in atoms. */
export const withdrawWallet =
  (amount: number, accountNumber: number): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    try {
      const { address } = await wallet.getNextAddress(requireWalletService(getState()), accountNumber);
      await dispatch(payNewAddress(address, () => ln.sendCoins(client, address, amount)));
      dispatch({ type: "LNWALLET_WITHDRAWWALLET_SUCCESS" });
      dispatch(updateFundsLater());
    } catch (error) {
      dispatch({ type: "LNWALLET_WITHDRAWWALLET_FAILED", error });
      throw error;
    }
  };

/** Loads the node's transactions between two heights; 0 to -1 loads all. */
export const getTransactions =
  (startHeight: number, endHeight: number): Step =>
  (dispatch, getState) => {
    const { client } = getState().ln;
    if (!client) return;
    const asking = runRequest(dispatch, "LNWALLET_GETTRANSACTIONS", async () => ({
      transactions: await ln.getTransactions(client, startHeight, endHeight),
    }));
    runInBackground(asking);
  };

/** Confirmed transactions never change, so only those since the newest listed block are read. */
export const updateTransactions = loading(
  "transactions",
  async (client, state) => {
    const height = state.ln.transactions.find(({ blockHeight }) => blockHeight > 0)?.blockHeight ?? 0;
    return { height, newer: await ln.getTransactions(client, height, -1) };
  },
  ({ height, newer }, state) => {
    const older = state.ln.transactions.filter(({ blockHeight }) => blockHeight > 0 && blockHeight < height);
    return { type: "LNWALLET_GETTRANSACTIONS_SUCCESS", transactions: [...newer, ...older] };
  },
);
