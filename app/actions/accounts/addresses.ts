/** Receiving addresses. One is displayed, of the account that the user chose last. */
import { wallet } from "#app/bridge.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import type { AccountAddress } from "#app/reducers/control.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import type { Command, Step } from "#app/store/index.ts";
import { answerOrderOf } from "../core/answerOrder.ts";
import { runInBackground } from "../core/backgroundWork.ts";

const ON_DISPLAY = "the address on display";

const nextAddressOf =
  (accountNumber: number): Command<AccountAddress> =>
  async (_dispatch, getState) => ({
    ...(await wallet.getNextAddress(requireWalletService(getState()), accountNumber)),
    accountNumber,
  });

/** Returns the account's next address, and displays it unless the user has chosen another account meanwhile. */
export const getNextAddressAttempt =
  (accountNumber: number): Command<AccountAddress> =>
  async (dispatch, _getState, session) => {
    const order = answerOrderOf(session);
    const choice = order.ask();
    order.accept(ON_DISPLAY, choice);
    dispatch({ type: "GETNEXTADDRESS_ATTEMPT" });
    try {
      const getNextAddressResponse = await dispatch(nextAddressOf(accountNumber));
      if (!order.isOutdated(ON_DISPLAY, choice)) dispatch({ type: "GETNEXTADDRESS_SUCCESS", getNextAddressResponse });
      return getNextAddressResponse;
    } catch (error) {
      if (!order.isOutdated(ON_DISPLAY, choice)) dispatch({ type: "GETNEXTADDRESS_FAILED", error });
      throw error;
    }
  };

/**
 * Replaces the displayed address once it received a payment. The account stays selected, whichever account was paid.
 */
export const getNewAccountAddresses =
  (records: readonly Pick<TransactionRecord, "creditAddresses">[]): Step =>
  (dispatch, getState) => {
    const shown = getState().control.getNextAddressResponse;
    if (!shown || !records.some(({ creditAddresses }) => creditAddresses.includes(shown.address))) return;
    runInBackground(dispatch(renewAddress(shown)));
  };

const renewAddress =
  (used: AccountAddress): Command =>
  async (dispatch, getState) => {
    const getNextAddressResponse = await dispatch(nextAddressOf(used.accountNumber));
    const { control } = getState();
    if (control.getNextAddressResponse === used && !control.getNextAddressRequestAttempt) {
      dispatch({ type: "GETNEXTADDRESS_SUCCESS", getNextAddressResponse });
    }
  };
