/** The texts of the notices for each command's outcome, in English; a locale can translate them by id. */

import { CHANGE_NOT_MADE, OUTCOME_OPEN } from "#app/constants/messages.ts";

/** An id and its English text, for `useIntl().formatMessage`. */
export type MessageDescriptor = { readonly id: string; readonly defaultMessage: string };

/** By the type of the action that reports the success. */
export const successMessages = {
  EXPORT_COMPLETED: { id: "export.completed", defaultMessage: "Export of file ‘{filename}’ completed!" },
  RENAMEACCOUNT_SUCCESS: { id: "accounts.renameAccount", defaultMessage: "Successfully renamed account." },
  GETNEXTACCOUNT_SUCCESS: { id: "accounts.nextAccount", defaultMessage: "Successfully created a new account." },
  CHANGEPASSPHRASE_SUCCESS: {
    id: "settings.changePassphrase",
    defaultMessage: "Successfully changed private passphrase.",
  },
  STARTTICKETBUYER_SUCCESS: { id: "runTicketBuyerNew.Success", defaultMessage: "Ticket Buyer successfully started." },
  STOPTICKETBUYER_SUCCESS: { id: "stopTicketBuyerNew.Success", defaultMessage: "Ticket Buyer successfully stopped." },
  SEEDCOPIEDTOCLIPBOARD: { id: "createWallet.seedCopiedToClipboard", defaultMessage: "Seed copied to clipboard!" },
  PUBLISHUNMINEDTRANSACTIONS_SUCCESS: {
    id: "send.publishUnminedTransactions.success",
    defaultMessage: "Republished unmined transactions to the tavrel network.",
  },
  ABANDONTRANSACTION_SUCCESS: {
    id: "send.errors.abandonTxSuccess",
    defaultMessage: "Transaction successfully abandoned!",
  },
  PURCHASETICKETS_SUCCESS: {
    id: "tickets.purchaseTicketsHeader",
    defaultMessage: "You bought {numTickets, plural, one { # ticket } other { # tickets }}",
  },
  PURCHASETICKETS_SUCCESS_LESS: {
    id: "tickets.purchaseTicketsHeaderLess",
    defaultMessage:
      "You bought {numTickets, plural, one { # ticket } other { # tickets }}.  This was less than your requested amount of {numAttempted}.  While your balance was sufficient, you lacked enough spendable outputs.  You may try and purchase more now.",
  },
  TRZ_CHANGEHOMESCREEN_SUCCESS: {
    id: "trezor.changeHomeScreen.success",
    defaultMessage: "Trezor home screen successfully changed",
  },
  TRZ_WIPEDEVICE_SUCCESS: { id: "trezor.wipeDevice.success", defaultMessage: "Trezor device wiped" },
  TRZ_RECOVERDEVICE_SUCCESS: { id: "trezor.recoverDevice.success", defaultMessage: "Trezor device recovered" },
  TRZ_INITDEVICE_SUCCESS: {
    id: "trezor.initDevice.success",
    defaultMessage: "Trezor device initialized with new seed",
  },
  TRZ_UPDATEFIRMWARE_SUCCESS: {
    id: "trezor.updateFirmware.success",
    defaultMessage: "Firmware updated on Trezor device",
  },
  TRZ_CHANGELABEL_SUCCESS: {
    id: "trezor.changeLabel.success",
    defaultMessage: "Changed label on selected Trezor to {label}",
  },
  TRZ_BACKUPDEVICE_SUCCESS: { id: "trezor.backupDevice.success", defaultMessage: "Trezor device backed up." },
  LNWALLET_INVOICE_SETTLED: { id: "ln.ntf.invoiceSettled", defaultMessage: "Invoice ‘{memo}’ settled!" },
  LNWALLET_SENDPAYMENT_SUCCESS: { id: "ln.ntf.sendPaymentSuccess", defaultMessage: "Payment sent successfully!" },
  LNWALLET_OPENCHANNEL_CHANPENDING: {
    id: "ln.ntf.openchannelChanPending",
    defaultMessage: "New channel in pending state",
  },
  LNWALLET_OPENCHANNEL_CHANOPEN: {
    id: "ln.ntf.openchannelChanOpen",
    defaultMessage: "New channel successfully opened and confirmed",
  },
  LNWALLET_CLOSECHANNEL_CLOSEPENDING: {
    id: "ln.ntf.closechannelClosepending",
    defaultMessage: "Channel close procedures started",
  },
  LNWALLET_CLOSECHANNEL_CHANCLOSE: { id: "ln.ntf.closechannelChanclose", defaultMessage: "Channel closed" },
  LNWALLET_FUNDWALLET_SUCCESS: { id: "ln.ntf.fundWalletSucces", defaultMessage: "Sent LN Wallet fund transaction" },
  LNWALLET_WITHDRAWWALLET_SUCCESS: {
    id: "ln.ntf.withdrawWalletSuccess",
    defaultMessage: "Sent withdraw transaction for LN Wallet",
  },
  LNWALLET_EXPORTBACKUP_SUCCESS: {
    id: "ln.ntf.exportBackupSuccess",
    defaultMessage: "Exported SCB backup file to {destPath}",
  },
  LNWALLET_VERIFYBACKUP_SUCCESS: {
    id: "ln.ntf.verifyBackupSuccess",
    defaultMessage: "SCB backup file is valid for this wallet!",
  },
  LNWALLET_ADDWATCHTOWER_SUCCESS: {
    id: "ln.ntf.addWatchtowerSuccess",
    defaultMessage: "Successfully added watchtower!",
  },
  LNWALLET_REMOVEWATCHTOWER_SUCCESS: {
    id: "ln.ntf.removeWatchtowerSuccess",
    defaultMessage: "Watchtower successfully removed!",
  },
  LNWALLET_CANCELINVOICE_SUCCESS: {
    id: "ln.ntf.cancelInvoiceSuccess",
    defaultMessage: "Invoice successfully canceled!",
  },
  LNWALLET_ADDINVOICE_SUCCESS: { id: "ln.ntf.addInvoiceSuccess", defaultMessage: "Successfully added invoice!" },
  LNWALLET_MODIFY_AUTOPILOT_STATUS_SUCCESS: {
    id: "ln.ntf.autopilotStatusModifySuccess",
    defaultMessage: "Autopilot has been successfully modified!",
  },
  UPDATEVOTECHOICE_SUCCESS: {
    id: "governance.ntf.updateVoteChoiceSuccess",
    defaultMessage: "Your vote has been cast!\nThanks for participating in Tavrel's governance",
  },
  CREATEMIXERACCOUNTS_SUCCESS: {
    id: "mixer.ntf.createdAcct",
    defaultMessage: "Accounts successfully created and mixer configured.",
  },
  SYNCVSPTICKETS_SUCCESS: {
    id: "sync.vsp.success",
    defaultMessage:
      "All tickets in error have been successfully attempted to be paid. Please make sure all tickets now show paid.  Otherwise, try again or use a different VSP.",
  },
  SETVOTECHOICES_SUCCESS: {
    id: "set.vote.success",
    defaultMessage: "You have successfully updated your wallet vote choices on any VSP you may have had set up.",
  },
  SETTREASURY_POLICY_SUCCESS: {
    id: "setTreasuryPolicy.updateVoteChoiceSuccess",
    defaultMessage:
      "Your treasury policy has been successfully updated! Thanks for participating in Tavrel's governance.",
  },
  SETTSPEND_POLICY_SUCCESS: {
    id: "setTSpendPolicy.updateVoteChoiceSuccess",
    defaultMessage:
      "Your tspend policy has been successfully updated! Thanks for participating in Tavrel's governance.",
  },
  SETBALLOTDVOTECHOICE_PARTIAL_SUCCESS: {
    id: "set.vote.partial.success",
    defaultMessage: "You have partially updated your wallet vote choices on any VSP you may have had set up.",
  },
  DISCOVERUSAGE_SUCCESS: {
    id: "discoverAddress.success",
    defaultMessage: "You have successfully discovered address usage.  Rescan now commencing.",
  },
  SETTINGS_SAVE: { id: "settings.saved", defaultMessage: "Settings saved successfully." },
};

/** By the type of the action that reports the failure. Some notices show only the error. */
export const failureMessages = {
  WALLETREMOVED_FAILED: { id: "createwallet.errors.walletRemoveFailed", defaultMessage: "{originalError}" },
  RENAMEACCOUNT_FAILED: { id: "accounts.errors.renameAccountFailed", defaultMessage: "{originalError}" },
  GETNEXTACCOUNT_FAILED: { id: "accounts.errors.getNextAccountFailed", defaultMessage: "{originalError}" },
  CHANGEPASSPHRASE_FAILED: {
    id: "settings.errors.changePassphraseFailed",
    defaultMessage: "Update passphrase failed. Incorrect private passphrase, please try again.",
  },
  SETTINGS_SAVE_FAILED: {
    id: "settings.saveFailed",
    defaultMessage: "The settings could not be saved: {originalError}",
  },
  PASSPHRASES_DIFFER: {
    id: "settings.errors.passphrasesDiffer",
    defaultMessage: "These have the new passphrase already, and could not be changed back: {originalError}",
  },
  WALLETPASSPHRASE_DIFFERS: {
    id: "settings.errors.walletPassphraseDiffers",
    defaultMessage: "The wallet itself has the new passphrase already, and could not be changed back.",
  },
  SETACCOUNTPASSPHRASE_FAILED: {
    id: "settings.errors.setPassphraseAcctFailed",
    defaultMessage: "Update passphrase failed. Incorrect passphrase, please try again.",
  },
  CONSTRUCTTX_FAILED: { id: "send.errors.constructTxFailed", defaultMessage: "{originalError}" },
  SIGNTX_FAILED: { id: "send.errors.signTxFailed", defaultMessage: "{originalError}" },
  PUBLISHTX_FAILED: { id: "send.errors.publishTxFailed", defaultMessage: "{originalError}" },
  ABANDONTRANSACTION_FAILED: { id: "send.errors.abandonTxFailed", defaultMessage: "{originalError}" },
  PURCHASETICKETS_FAILED: { id: "tickets.errors.purchaseTicketsFailed", defaultMessage: "{originalError}" },
  SIGNMESSAGE_FAILED: { id: "security.sign.failed", defaultMessage: "{originalError}" },
  VERIFYMESSAGE_FAILED: { id: "security.verify.failed", defaultMessage: "{originalError}" },
  SETTREASURY_POLICY_FAILED: {
    id: "setTreasuryPolicy.updateVoteChoiceFailed",
    defaultMessage: "Set treasury policy failed: {originalError}",
  },
  SETTSPEND_POLICY_FAILED: {
    id: "setTSpendPolicy.updateVoteChoiceFailed",
    defaultMessage: "Set tspend policy failed: {originalError}",
  },
  RESCAN_FAILED: {
    id: "rescan.failed",
    defaultMessage: "The rescan was interrupted and is incomplete: {originalError}",
  },
  GETACCOUNTEXTENDEDKEY_FAILED: {
    id: "accountExtendedKey.failed",
    defaultMessage: "Error getting account extended key: {originalError}",
  },
  TRZ_NOCONNECTEDDEVICE: {
    id: "trezor.noConnectedDevice",
    defaultMessage: "No Trezor device connected. Check the device connection and Trezor bridge.",
  },
  TRZ_NOTBACKEDUP: {
    id: "trezor.notBackedUp",
    defaultMessage: "Trezor must be backed up in order to perform this operation.",
  },
  TRZ_GETWALLETCREATIONMASTERPUBKEY_FAILED: {
    id: "trezor.getWalletCreationMasterPubKey.failed",
    defaultMessage: "Failed to obtain master extended pubkey from Trezor device: {originalError}",
  },
  LDG_NOCONNECTEDDEVICE: {
    id: "ledger.noConnectedDevice",
    defaultMessage: "No Ledger device connected. Check the device connection and Ledger bridge.",
  },
  LDG_GETWALLETCREATIONMASTERPUBKEY_FAILED: {
    id: "ledger.getWalletCreationMasterPubKey.failed",
    defaultMessage: "Failed to obtain master extended pubkey from Ledger device: {originalError}",
  },
  LNWALLET_CREATEACCOUNT_FAILED: {
    id: "ln.ntf.createAccountFailed",
    defaultMessage: "Failed to create LN-specific account: {originalError}",
  },
  LNWALLET_STARTZERIRA_FAILED: {
    id: "ln.ntf.startZeriraFailed",
    defaultMessage: "zerira failed to start: {originalError}",
  },
  LNWALLET_CONNECT_FAILED: {
    id: "ln.ntf.connectFailed",
    defaultMessage: "Failed to connect to LN wallet: {originalError}",
  },
  LNWALLET_UNLOCK_FAILED: { id: "ln.ntf.unlockFailed", defaultMessage: "Failed to unlock LN wallet: {originalError}" },
  LNWALLET_STARTUPSYNC_FAILED: {
    id: "ln.ntf.startupSyncFailed",
    defaultMessage: "Failed to sync to tavlnd during startup: {originalError}",
  },
  LNWALLET_SCBRESTORE_FAILED: { id: "ln.ntf.scbRestoreFailed", defaultMessage: "SCB restore failed: {originalError}" },
  LNWALLET_SCBRESTOREUNPACK_FAILED: {
    id: "ln.ntf.scbRestoreUnpackFailed",
    defaultMessage:
      "SCB restore failed due to backup file being for a different wallet, account or the file being damaged.\nTry other accounts, wallets or check the documentation for additional info.",
  },
  LNWALLET_SENDPAYMENT_FAILED: {
    id: "ln.ntf.sendPaymentFailed",
    defaultMessage: "Error sending payment: {originalError}",
  },
  LNWALLET_SENDPAYMENT_UNKNOWN: {
    id: "ln.ntf.sendPaymentUnknown",
    defaultMessage:
      "The outcome of a payment is unknown: {originalError}. It may have been paid: look at the list of payments before you pay again.",
  },
  LNWALLET_OPENCHANNEL_FAILED: {
    id: "ln.ntf.openchannelFailed",
    defaultMessage: "Unable to open channel: {originalError}",
  },
  LNWALLET_CLOSECHANNEL_FAILED: {
    id: "ln.ntf.closechannelFailed",
    defaultMessage: "Unable to close channel: {originalError}",
  },
  LNWALLET_FUNDWALLET_FAILED: {
    id: "ln.ntf.fundWalletFailed",
    defaultMessage: "Funding LN Wallet failed: {originalError}",
  },
  LNWALLET_WITHDRAWWALLET_FAILED: {
    id: "ln.ntf.withdrawWalletFailed",
    defaultMessage: "Withdrawing from LN Wallet failed: {originalError}",
  },
  LNWALLET_EXPORTBACKUP_FAILED: {
    id: "ln.ntf.exportBackupFailed",
    defaultMessage: "Unable to export SCB file: {originalError}",
  },
  LNWALLET_VERIFYBACKUP_FAILED: {
    id: "ln.ntf.verifyBackupFailed",
    defaultMessage: "SCB backup file is invalid for this wallet: {originalError}",
  },
  LNWALLET_GETNETWORKINFO_FAILED: {
    id: "ln.ntf.getNetworkInfoFailed",
    defaultMessage: "Failed to get LN network info: {originalError}",
  },
  LNWALLET_ADDWATCHTOWER_FAILED: {
    id: "ln.ntf.addWatchtowerFailed",
    defaultMessage: "Failed to add watchtower: {originalError}",
  },
  LNWALLET_REMOVEWATCHTOWER_FAILED: {
    id: "ln.ntf.removeWatchtowerFailed",
    defaultMessage: "Failed to remove watchtower: {originalError}",
  },
  LNWALLET_LISTWATCHTOWERS_FAILED: {
    id: "ln.ntf.listWatchtowerFailed",
    defaultMessage: "Failed to list watchtowers: {originalError}",
  },
  LNWALLET_CANCELINVOICE_FAILED: {
    id: "ln.ntf.cancelInvoiceFailed",
    defaultMessage: "Failed to cancel invoice: {originalError}",
  },
  LNWALLET_ADDINVOICE_FAILED: {
    id: "ln.ntf.addInvoiceFailed",
    defaultMessage: "Failed to create invoice: {originalError}",
  },
  LNWALLET_MODIFY_AUTOPILOT_STATUS_FAILED: {
    id: "ln.ntf.autopilotStatusModifyFailed",
    defaultMessage: "Failed to modify autopilot status: {originalError}",
  },
  RUNACCOUNTMIXER_FAILED: { id: "mixer.ntf.startMixerFailed", defaultMessage: "{originalError}" },
  SYNCVSPTICKETS_FAILED: { id: "sync.vsp.failed", defaultMessage: "{originalError}" },
  PROCESSMANAGEDTICKETS_FAILED: { id: "processmanaged.failed", defaultMessage: "{originalError}" },
  SETVOTECHOICES_FAILED: { id: "set.vote.failed", defaultMessage: "Set wallet vote choices failed: {originalError}" },
  SETBALLOTDVOTECHOICE_FAILED: {
    id: "set.ballotdvote.failed",
    defaultMessage: "Set ballotd vote choices failed: {originalError}",
  },
  SETBALLOTDVOTECHOICE_SINGLE_FAILED: {
    id: "set.ballotdvote.single.failed",
    defaultMessage: "Set ballotd vote choice failed on {host}. {originalError}",
  },
  GETVSP_TICKET_STATUS_FAILED: {
    id: "set.getvspticketstatus.failed",
    defaultMessage: "Fetch vsp ticket status failed: {originalError}",
  },
  DEX_STARTUP_FAILED: { id: "dex.startup.failed", defaultMessage: "DEX Client Failed to Start: {originalError}" },
  DEX_LOGIN_FAILED: { id: "dex.login.failed", defaultMessage: "DEX Login Failed: {originalError}" },
  DEX_ENABLE_FAILED: { id: "dex.enable.failed", defaultMessage: "Enabling DEX Failed: {originalError}" },
  DEX_INIT_FAILED: { id: "dex.init.failed", defaultMessage: "Setting DEX Passphrase Failed: {originalError}" },
  DEX_CREATEWALLET_FAILED: {
    id: "dex.connectWallet.failed",
    defaultMessage: "Connecting to TAV wallet Failed: {originalError}",
  },
  CREATEDEXACCOUNT_FAILED: {
    id: "dex.createDEXAccount.failed",
    defaultMessage: "Failed to create an account for DEX: {originalError}",
  },
  DEX_CHECKINIT_FAILED: {
    id: "dex.checkInit.failed",
    defaultMessage: "Could not check DEX whether it is initialized: {originalError}",
  },
  DEX_LAUNCH_WINDOW_FAILED: {
    id: "dex.launchWindow.failed",
    defaultMessage: "DEX Windows failed to be launched: {originalError}",
  },
  SELECT_DEXACCOUNT_FAILED: {
    id: "dex.selectDEXAccount.failed",
    defaultMessage: "Failed to select an account for DEX: {originalError}",
  },
  DEX_SETWALLET_PASSWORD_FAILED: {
    id: "dex.setWalletPassword.failed",
    defaultMessage: "DEX did not get the wallet's new passphrase: {originalError}",
  },
  DEX_LOGOUT_FAILED: { id: "dex.logout.failed", defaultMessage: "Unable to logout from DEX: {originalError}" },
  DEX_USER_FAILED: { id: "dex.user.failed", defaultMessage: "Failed to retrieve user information: {originalError}" },
  STARTTICKETBUYER_FAILED: { id: "vsp.runautobuyer.failed", defaultMessage: "{originalError}" },
  SETACCOUNTSPASSPHRASE_FAILED: { id: "setupWallet.processAccounts.failed", defaultMessage: "{originalError}" },
  DISCOVERUSAGE_FAILED: { id: "discoverAddress.failed", defaultMessage: "{originalError}" },
  DEX_EXPORT_SEED_FAILED: { id: "dex.export.seed.failed", defaultMessage: "{originalError}" },
  LOCKACCOUNT_FAILED: { id: "accounts.lockFailed", defaultMessage: "Failed to lock account: {originalError}" },
  TRANSACTIONNTFNS_FAILED: {
    id: "transactionNotifications.lost",
    defaultMessage: "The wallet no longer tells of new transactions: {originalError}",
  },
  DELETE_VAVA_FAILED: {
    id: "fatal.deleteFailed",
    defaultMessage: "The blockchain data could not be deleted: {originalError}",
  },
  DAEMON_RESTARTED: {
    id: "daemon.restarted",
    defaultMessage:
      "The full node had stopped and was started again. Please open your wallet once more. ({originalError})",
  },
  SYNC_LOST: {
    id: "walletSync.lost",
    defaultMessage: "The wallet no longer follows the chain, and tries again: {originalError}",
  },
  ACCOUNTNTFNS_FAILED: {
    id: "accountNotifications.lost",
    defaultMessage: "The wallet no longer tells of changed accounts: {originalError}",
  },
};

/** Failures that are shown with `defaultErrorMessage`. */
export const plainFailures = [
  "DEX_CONFIRM_SEED_FAILED",
  "GETSTARTUPWALLETINFO_FAILED",
  "PUBLISHUNMINEDTRANSACTIONS_FAILED",
  "EXPORT_ERROR",
  "GETSTARTUPSTATS_FAILED",
  "GETMYTICKETSSTATS_FAILED",
  "GETWALLETSEEDSVC_FAILED",
  "UPDATEVOTECHOICE_FAILED",
  "TRZ_TOGGLEPINPROTECTION_FAILED",
  "TRZ_TOGGLEPASSPHRASEPROTECTION_FAILED",
  "TRZ_TOGGLEPASSPHRASEONDEVICE_FAILED",
  "TRZ_CHANGEHOMESCREEN_FAILED",
  "TRZ_CHANGELABEL_FAILED",
  "TRZ_WIPEDEVICE_FAILED",
  "TRZ_RECOVERDEVICE_FAILED",
  "TRZ_INITDEVICE_FAILED",
  "TRZ_UPDATEFIRMWARE_FAILED",
  "TRZ_BACKUPDEVICE_FAILED",
  "CREATEMIXERACCOUNTS_FAILED",
] as const;

/** Texts that depend on the payload. */
const otherMessages = {
  defaultSuccessMessage: { id: "snackbar.defaults.success", defaultMessage: "Success!" },
  defaultErrorMessage: { id: "snackbar.defaults.error", defaultMessage: "{originalError}" },
  WRONG_PASSPHRASE_MSG: { id: "errors.wrongPassphrase", defaultMessage: "Wrong private passphrase entered." },
  CHANGE_NOT_MADE: { id: "errors.changeNotMade", defaultMessage: CHANGE_NOT_MADE },
  OUTCOME_OPEN: { id: "errors.outcomeOpen", defaultMessage: OUTCOME_OPEN },
  ERROR_IS_OBJECT: { id: "snackbar.errorObject", defaultMessage: "The following error happened: {error}" },
  DAEMONCONNECTING_TIMEOUT: {
    id: "daemonSyncingTimeout.errors",
    defaultMessage:
      "Daemon connection timeout exceeded.\n That Probably means you filled your parameters wrong. Please review it.",
  },
  DAEMONCONNECTING_ERROR: { id: "daemon.connect.error", defaultMessage: "Error connecting to daemon" },
  TRZ_TOGGLEPINPROTECTION_SUCCESS_ENABLED: {
    id: "trezor.pinProtectionSuccess.enabled",
    defaultMessage: "Pin protection has been enabled in Trezor {label}",
  },
  TRZ_TOGGLEPINPROTECTION_SUCCESS_DISABLED: {
    id: "trezor.pinProtectionSuccess.disabled",
    defaultMessage: "Pin protection has been disabled in Trezor {label}",
  },
  TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS_ENABLED: {
    id: "trezor.passphraseProtectionSuccess.enabled",
    defaultMessage: "Passphrase protection has been enabled in Trezor {label}",
  },
  TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS_DISABLED: {
    id: "trezor.passphraseProtectionSuccess.disabled",
    defaultMessage: "Passphrase protection has been disabled in Trezor {label}",
  },
  TRZ_TOGGLEPASSPHRASEONDEVICE_SUCCESS_ENABLED: {
    id: "trezor.passphraseOnDevice.enabled",
    defaultMessage: "Passphrase on device has been enabled in Trezor {label}",
  },
  TRZ_TOGGLEPASSPHRASEONDEVICE_SUCCESS_DISABLED: {
    id: "trezor.passphraseOnDevice.disabled",
    defaultMessage: "Passphrase on device has been disabled in Trezor {label}",
  },
};

/**
 * Looks up a notice's text by key across the three groups. A key found in two groups would
 * silently take the text of the later spread, so a new key must be in none of the others. The
 * types in `plainFailures` have no entry here: looked up directly, DEX_CONFIRM_SEED_FAILED gives
 * undefined, and the text has to come from `defaultErrorMessage`. Whoever formats an entry must
 * pass values under the exact names in its braces: EXPORT_COMPLETED needs `filename`,
 * PURCHASETICKETS_SUCCESS_LESS needs both `numTickets` and `numAttempted`, and
 * SETBALLOTDVOTECHOICE_SINGLE_FAILED needs `host` beside `originalError`.
 */
export const messages = { ...successMessages, ...failureMessages, ...otherMessages };
