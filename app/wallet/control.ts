/**
 * The commands that change a wallet, except for its tickets. They are not logged, and none contains a passphrase for
 * signing or spending: the page unlocks the accounts first. Before signing, the user confirms what the transaction
 * really spends according to the daemon.
 */

import { IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { ChangeDestination, ClientKey } from "#app/constants/records.ts";
import { hexToBytes, rawHashToHex, rawToHex } from "#app/helpers/byteActions.ts";
import { mappedRequest, simpleRequest } from "#app/middleware/grpcClient.ts";
import type { RawRecord } from "#app/middleware/plainRecord.ts";
import {
  ChangePassphraseRequest_Key,
  type ConstructTransactionResponseSchema,
  type GetTransactionsResponseSchema,
  ConstructTransactionRequest_OutputSelectionAlgorithm as OutputSelection,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import type { Confirmations } from "./confirmation.ts";
import { readSpending } from "./spending.ts";
import { eachMessage, openStream } from "./streams.ts";
import type { Passphrase } from "./surface/common.ts";
import type { ControlCalls } from "./surface/control.ts";

const { method } = WalletService;

/**
 * Text becomes its UTF-8 bytes, so "é" gives two of them.
 */
export const passphraseBytes = (passphrase: Passphrase): Uint8Array<ArrayBuffer> =>
  typeof passphrase === "string" ? new TextEncoder().encode(passphrase) : new Uint8Array(passphrase);

/**
 * Gives the page the transaction as hexadecimal text, the form in which signTransaction takes it
 * back. The caller supplies the total, because the two ways of constructing get it from different
 * places.
 */
const constructed = (answer: RawRecord<typeof ConstructTransactionResponseSchema>, totalAmount: number) => ({
  ...answer,
  unsignedTransaction: rawToHex(answer.unsignedTransaction),
  totalAmount,
});

/**
 * A script wins over an address if both are given. Without either the result is undefined, and the
 * request names no destination for the change.
 */
const changeTo = (change?: ChangeDestination | null) => {
  if (change?.script) return { script: new Uint8Array(change.script) };
  return change?.address ? { address: change.address } : undefined;
};

/** A wallet that is restored from its seed finds no account after so many unused ones. */
const ACCOUNT_GAP = 10;

/** Throws if the last of so many new accounts would not be found: the page could move all coins there, which needs no question. */
const requireFindable = async (key: ClientKey, count: number) => {
  const { accountsList } = await simpleRequest(key, method.accounts, {});
  // The number that the last new account will get. Ordinary accounts count from 0, so with 0 to 9
  // and the imported one, a single new account gives 10 - 1 + 1 = 10. The imported account must be
  // left out, or the result would be one too high.
  const last = accountsList.filter(({ accountNumber }) => accountNumber < IMPORTED_ACCOUNT_NUMBER).length - 1 + count;
  // Up to this number an account is allowed even if none was ever used, so the transactions
  // needn't be read.
  if (last <= ACCOUNT_GAP) return;
  // A wallet without any credit is treated like one whose account 0 is used.
  let lastUsed = 0;
  // others could be abandoned
  const readUsed = ({ minedTransactions }: RawRecord<typeof GetTransactionsResponseSchema>) => {
    for (const { account } of minedTransactions?.transactionsList.flatMap(({ creditsList }) => creditsList) ?? []) {
      // The imported account's number lies above all the others. If it counted as used, every new
      // account would pass.
      if (account < IMPORTED_ACCOUNT_NUMBER) lastUsed = Math.max(lastUsed, account);
    }
  };
  const everything = { startingBlockHeight: 1, endingBlockHeight: -1 };
  // Must have finished before the comparison, since `lastUsed` grows with each message.
  await eachMessage(key, method.getTransactions, everything, readUsed);
  // With account 11 as the last one, a credit in account 1 is enough (11 is not above 1 + 10), but
  // one in account 0 is not.
  if (last > lastUsed + ACCOUNT_GAP)
    throw new Error(`The last ${ACCOUNT_GAP} accounts are unused. Use one of them first.`);
};

/** The accounts that are being created: several at a time would otherwise all pass the check. */
let unfinished = 0;

export const controlCalls = ({ signTx }: Pick<Confirmations, "signTx">): ControlCalls => ({
  getNextAccount: async (key, passphrase, accountName) => {
    // Raised before the first await, so that calls made in the same turn check with 1, 2 and 3 new
    // accounts, each counting those ahead of it.
    unfinished += 1;
    try {
      await requireFindable(key, unfinished);
      return await simpleRequest(key, method.nextAccount, { passphrase: passphraseBytes(passphrase), accountName });
    } finally {
      // Also runs after a refusal or a failure of the daemon. Otherwise the count would stay too
      // high, and later accounts would be refused without reason.
      unfinished -= 1;
    }
  },
  getAccountExtendedKey: async (key, accountNumber) =>
    simpleRequest(key, method.getAccountExtendedPubKey, { accountNumber }),
  renameAccount: async (key, accountNumber, newName) =>
    simpleRequest(key, method.renameAccount, { accountNumber, newName }),
  importPrivateKey: async (key, passphrase, account, privateKeyWif, rescan, scanFrom) =>
    simpleRequest(key, method.importPrivateKey, {
      passphrase: passphraseBytes(passphrase),
      account,
      privateKeyWif,
      rescan,
      scanFrom,
    }),
  changePassphrase: async (key, oldPassphrase, newPassphrase, isPrivate) =>
    simpleRequest(key, method.changePassphrase, {
      key: isPrivate ? ChangePassphraseRequest_Key.PRIVATE : ChangePassphraseRequest_Key.PUBLIC,
      oldPassphrase: passphraseBytes(oldPassphrase),
      newPassphrase: passphraseBytes(newPassphrase),
    }),
  // The account's present passphrase and the wallet's are optional: if empty or missing, they are
  // left unset in the request instead of being sent as zero bytes. The new one is sent in any
  // case.
  setAccountPassphrase: async (key, accountNumber, accountPassphrase, newAccountPassphrase, walletPassphrase) =>
    simpleRequest(key, method.setAccountPassphrase, {
      accountNumber,
      accountPassphrase: accountPassphrase ? passphraseBytes(accountPassphrase) : undefined,
      newAccountPassphrase: passphraseBytes(newAccountPassphrase),
      walletPassphrase: walletPassphrase ? passphraseBytes(walletPassphrase) : undefined,
    }),
  // The daemon's answer is replaced by true, so success means no more than that the call didn't
  // fail.
  unlockAccount: async (key, passphrase, accountNumber) =>
    mappedRequest(
      key,
      method.unlockAccount,
      { passphrase: passphraseBytes(passphrase), accountNumber },
      () => true as const,
    ),
  lockAccount: async (key, accountNumber) =>
    mappedRequest(key, method.lockAccount, { accountNumber }, () => true as const),
  getCoinjoinOutputspByAcctReq: async (key) => simpleRequest(key, method.getCoinjoinOutputspByAcct, {}),

  // Amounts may be numbers or text, and are cut to whole numbers because BigInt throws on a
  // fraction: "1500.7" is requested as 1500n. The total in the result is the sum of the amounts
  // asked for, so it includes neither the fee nor the change.
  constructTransaction: async (key, sourceAccount, requiredConfirmations, outputs, change) =>
    mappedRequest(
      key,
      method.constructTransaction,
      {
        sourceAccount,
        requiredConfirmations,
        outputSelectionAlgorithm: OutputSelection.UNSPECIFIED,
        nonChangeOutputs: outputs.map(({ destination, amount }) => ({
          destination: { address: destination },
          amount: BigInt(Math.trunc(Number(amount))),
        })),
        changeDestination: changeTo(change),
      },
      (answer) =>
        constructed(
          answer,
          outputs.reduce((sum, { amount }) => sum + Number(amount), 0),
        ),
    ),
  // Spends everything by naming the receiver as the destination of the change, with no other
  // output. That leaves room for exactly one receiver, so none or several throw before the daemon
  // is asked. The address is read from `data.destination` here, not from `destination` as in
  // constructTransaction. The total comes from the daemon's answer, because the caller can't know
  // it beforehand.
  constructSendAllTransaction: async (key, sourceAccount, requiredConfirmations, outputs) => {
    if (outputs.length > 1) throw new Error("Too many outputs provided for a send all request.");
    if (!outputs.length) throw new Error("No destination specified for send all request.");
    return mappedRequest(
      key,
      method.constructTransaction,
      {
        sourceAccount,
        requiredConfirmations,
        outputSelectionAlgorithm: OutputSelection.ALL,
        changeDestination: { address: outputs[0].data.destination },
      },
      (answer) => constructed(answer, answer.totalOutputAmount),
    );
  },
  signTransaction: async (walletService, _decodeMessageService, unsignedTransaction, onAccepted) => {
    // The same bytes are read for the question and then signed, so the user is asked about exactly
    // the transaction that gets signed.
    const serializedTransaction = hexToBytes(unsignedTransaction);
    const { total, outputs } = await readSpending(walletService, serializedTransaction);
    // Rejects if the user declines or if another confirmation is already shown, so nothing after
    // it runs, and its result needs no check.
    await signTx(total, outputs);
    // Tells the caller that the user has agreed, before the daemon has signed. The signing can
    // still fail after this.
    onAccepted?.();
    return mappedRequest(walletService, method.signTransaction, { serializedTransaction }, (answer) => ({
      transaction: rawToHex(answer.transaction),
      unsignedInputIndexes: answer.unsignedInputIndexesList,
    }));
  },
  publishTransaction: async (key, signedTransaction) =>
    mappedRequest(
      key,
      method.publishTransaction,
      { signedTransaction: hexToBytes(signedTransaction) },
      ({ transactionHash }) => ({ transactionHash: rawHashToHex(transactionHash) }),
    ),

  getPeerInfo: async (key) => simpleRequest(key, method.getPeerInfo, {}),
  discoverUsage: async (key, gapLimit) => simpleRequest(key, method.discoverUsage, { gapLimit }),
  // Returns the stream itself, not a promise. Only null selects the hash: height 0 is a valid
  // start, so a test for a falsy value would be wrong here.
  rescan: (key, beginHeight, beginHash) =>
    openStream(key, method.rescan, beginHeight === null ? { beginHash } : { beginHeight }),
});
