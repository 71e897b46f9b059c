/** Updates the list of accounts when the daemon reports new accounts, names or keys. */
import { wallet } from "#app/bridge.ts";
import { hiddenAccounts, requireWalletService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { getAccountsAttempt, updateAccount } from "../accounts/balances.ts";
import { keepStream } from "../core/reconnectingStream.ts";

/** Resolves once the stream is open. */
export const accountNtfnsStart = (): Command => (dispatch, getState, session) => {
  // Survives from one opening of the stream to the next. The first opening only stores the stream;
  // a later one also reads the accounts again, because reports sent during the interruption never
  // reached `onData`.
  let isReopened = false;
  return keepStream(session, {
    name: "Account ntfns",
    open: () => wallet.accountNotifications(requireWalletService(getState())),
    onOpen: async (accountNtfns) => {
      dispatch({ type: "ACCOUNTNTFNS_START", accountNtfns });
      if (isReopened) await dispatch(getAccountsAttempt(true));
      isReopened = true;
    },
    // The key counts are renamed for `updateAccount`, and `hidden` comes from the state instead of
    // the notification. It is read anew for each message, so an account hidden in the meantime
    // stays hidden when its name or keys change.
    onData: ({ accountNumber, accountName, externalKeyCount, internalKeyCount, importedKeyCount }) => {
      dispatch(
        updateAccount({
          accountNumber,
          accountName,
          externalKeys: externalKeyCount,
          internalKeys: internalKeyCount,
          importedKeys: importedKeyCount,
          hidden: hiddenAccounts(getState()).includes(accountNumber),
        }),
      );
    },
    onEnd: () => dispatch({ type: "ACCOUNTNTFNS_END" }),
    onLastingLoss: (error) => dispatch({ type: "ACCOUNTNTFNS_FAILED", error }),
  });
};
