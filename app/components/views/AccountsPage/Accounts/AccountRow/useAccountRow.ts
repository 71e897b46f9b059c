/*
 * Keeps what is open, typed or hidden in one row and wraps the commands for accounts, so that the
 * components need not pass a number. State changes right after a command is called, without
 * waiting for its result.
 */
import { useState } from "react";
import type { AccountBalance } from "#app/constants/records.ts";

type ForAccount = (accountNumber: number) => unknown;

/** The open parts of a row. They are closed at first, and keep their state while the row is collapsed. */
export const useAccountRow = (
  account: AccountBalance,
  renameAccount: (accountNumber: number, newName: string) => unknown,
  showAccount: ForAccount,
  hideAccount: ForAccount,
  onGetAccountExtendedKey: ForAccount,
) => {
  const [isShowingDetails, setShowingDetails] = useState(false);
  const [isShowingRenameAccount, setShowingRenameAccount] = useState(false);
  const [renameAccountName, setRenameAccountName] = useState<string | null>(null);
  const [hasFailedAttempt, setFailedAttempt] = useState(false);
  const [showPubKey, setShowPubKey] = useState(false);
  // `account.hidden` is only the initial value. Later the two callbacks below change it, and a new
  // `account` object does not.
  const [hidden, setHidden] = useState(account.hidden);
  const { accountNumber } = account;

  return {
    isShowingDetails,
    isShowingRenameAccount,
    renameAccountName,
    hasFailedAttempt,
    showPubKey,
    hidden,
    onToggleShowDetails: () => setShowingDetails(!isShowingDetails),
    // Clears the old error but not the text: a name typed before Cancel is there again when the
    // form reopens.
    showRenameAccount: () => {
      setFailedAttempt(false);
      setShowingRenameAccount(true);
    },
    hideRenameAccount: () => setShowingRenameAccount(false),
    updateRenameAccountName: (typed: string) => {
      setRenameAccountName(typed);
      // Clearing the field shows the error at once. Typing again does not reset the flag;
      // reopening the form does.
      if (!typed) setFailedAttempt(true);
    },
    renameAccountCallback: () => {
      // Covers both null, when nothing was typed, and an empty text; the form then stays open.
      if (!renameAccountName) return setFailedAttempt(true);
      renameAccount(accountNumber, renameAccountName);
      setRenameAccountName(null);
      setShowingRenameAccount(false);
    },
    hideAccountCallback: () => {
      hideAccount(accountNumber);
      setHidden(true);
    },
    showAccountCallback: () => {
      showAccount(accountNumber);
      setHidden(false);
    },
    onTogglePubkey: () => {
      // Needed even if this row's key was loaded before, as another row's key may have replaced
      // it.
      onGetAccountExtendedKey(accountNumber);
      setShowPubKey(!showPubKey);
    },
  };
};
