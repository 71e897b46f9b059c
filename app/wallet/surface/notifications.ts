/*
 * Types for subscribing to the wallet daemon's notifications and for signing and verifying
 * messages. Every call takes a `ClientKey` first. The two subscriptions resolve to a stream that
 * goes on delivering messages, while signing and verifying resolve once with the whole answer.
 */
import type {
  AccountNotification,
  ClientKey,
  SignReply,
  StreamedResponse,
  TransactionNotification,
} from "#app/constants/records.ts";

export type NotificationCalls = {
  transactionNotifications: (walletService: ClientKey) => Promise<StreamedResponse<TransactionNotification>>;
  accountNotifications: (walletService: ClientKey) => Promise<StreamedResponse<AccountNotification>>;
  /** The signature in hexadecimal. */
  signMessage: (walletService: ClientKey, address: string, message: string) => Promise<{ signature: string }>;
  /** Returns one reply per message, in the same order. */
  signMessages: (
    walletService: ClientKey,
    messages: { address: string; message: string }[],
  ) => Promise<{ replies: SignReply[] }>;
  /** The signature in base64. */
  verifyMessage: (
    messageVerificationService: ClientKey,
    address: string,
    message: string,
    signature: string,
  ) => Promise<{ valid: boolean }>;
};
