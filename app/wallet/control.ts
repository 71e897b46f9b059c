/**
 * The commands that change a wallet, except for its tickets. They are not logged, and none contains a passphrase for
 * signing or spending: the page unlocks the accounts first. Before signing, the user confirms what the transaction
 * really spends according to the daemon.
 */

import { IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { ChangeDestination, ClientKey } from "#app/constants/records.ts";
import { hexToBytes, rawHashToHex, rawToHex } from "#app/helpers/byteActions.ts";
import { errorCode } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import { mappedRequest, sameDaemonClient, simpleRequest } from "#app/middleware/grpcClient.ts";
import type { RawRecord } from "#app/middleware/plainRecord.ts";
import {
  ChangePassphraseRequest_Key,
  type ConstructTransactionResponseSchema,
  DecodeMessageService,
  ConstructTransactionRequest_OutputSelectionAlgorithm as OutputSelection,
  DecodedTransaction_ScriptClass as ScriptClass,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import type { Confirmations, SpentOutput } from "./confirmation.ts";
import { openStream } from "./streams.ts";
import type { Passphrase } from "./surface/common.ts";
import type { ControlCalls } from "./surface/control.ts";
import type { TransactionCalls } from "./surface/transactions.ts";

const { method } = WalletService;

export const passphraseBytes = (passphrase: Passphrase): Uint8Array<ArrayBuffer> =>
  typeof passphrase === "string" ? new TextEncoder().encode(passphrase) : new Uint8Array(passphrase);

const constructed = (answer: RawRecord<typeof ConstructTransactionResponseSchema>, totalAmount: number) => ({
  ...answer,
  unsignedTransaction: rawToHex(answer.unsignedTransaction),
  totalAmount,
});

const changeTo = (change?: ChangeDestination | null) => {
  if (change?.script) return { script: new Uint8Array(change.script) };
  return change?.address ? { address: change.address } : undefined;
};

/** The daemon's status for a transaction that is not in the wallet. */
const NOT_IN_WALLET = 5;

/** The wallet's coins in a transaction: their amounts by output index. */
const ownCoins = async (key: ClientKey, transactionHash: Uint8Array): Promise<Map<number, number>> => {
  const read = mappedRequest(
    key,
    method.getTransaction,
    { transactionHash: new Uint8Array(transactionHash) },
    ({ transaction }) => new Map(transaction?.creditsList.map(({ index, amount }) => [index, amount])),
  );
  return read.catch((error) => {
    if (errorCode(error) === NOT_IN_WALLET) return new Map();
    throw error;
  });
};

/** Outputs whose coins the wallet can spend if their address is its own. */
const WALLET_PAYMENTS: readonly number[] = [
  ScriptClass.PUB_KEY,
  ScriptClass.PUB_KEY_HASH,
  ScriptClass.SCRIPT_HASH,
  ScriptClass.STAKE_SUB_CHANGE,
];

/**
 * Outputs whose coins the owners of their addresses can spend. Others name an address, too: that of a voter, who never gets
 * the ticket's coins, or that to which they will return, while those in this output are lost.
 */
const PAYMENTS: readonly number[] = [
  ...WALLET_PAYMENTS,
  ScriptClass.MULTI_SIG,
  ScriptClass.PUB_KEY_ALT,
  ScriptClass.PUB_KEY_HASH_ALT,
];

export const controlCalls = (
  confirmations: Pick<Confirmations, "signTx">,
  { validateAddress }: Pick<TransactionCalls, "validateAddress">,
): ControlCalls => {
  const isOwnAddress = async (key: ClientKey, address: string) => {
    const { isValid, isMine, accountNumber } = await validateAddress(key, address);
    // payments to individually imported keys count as spent
    return isValid && isMine && accountNumber < IMPORTED_ACCOUNT_NUMBER;
  };

  type Inputs = { previousTransactionHash: Uint8Array; previousTransactionIndex: number; amountIn: number }[];

  /**
   * The amounts of the spent coins, from the wallet itself: signatures do not cover those in the transaction, so the page
   * could state lower ones and hide a fee. They are used only for coins of others, and can then only raise the total.
   */
  const readInputs = async (key: ClientKey, inputs: Inputs) => {
    const known = new Map<string, ReturnType<typeof ownCoins>>();
    const amounts = inputs.map(async ({ previousTransactionHash, previousTransactionIndex, amountIn }) => {
      const hash = rawHashToHex(previousTransactionHash);
      const coins = known.get(hash) ?? ownCoins(key, previousTransactionHash);
      known.set(hash, coins);
      const own = (await coins).get(previousTransactionIndex);
      return { isOwn: own !== undefined, amount: own ?? Math.max(0, amountIn) };
    });
    return Promise.all(amounts);
  };

  /** What a transaction takes out of the wallet: the outputs to others, and their sum with the fee. */
  const spending = async (walletService: ClientKey, transaction: Uint8Array) => {
    // decoded by the daemon that will sign the transaction
    const decoder = await sameDaemonClient(walletService, WalletService.typeName, DecodeMessageService.typeName);
    const { inputsList, outputsList } = await mappedRequest(
      decoder,
      DecodeMessageService.method.decodeRawTransaction,
      { serializedTransaction: transaction },
      (answer) => required(answer.transaction, "transaction in the answer"),
    );
    const inputs = await readInputs(walletService, inputsList);
    let fee = inputs.reduce((sum, { amount }) => sum + amount, 0);
    let spent = 0;
    const outputs: SpentOutput[] = [];
    for (const { value, addressesList, version, scriptClass } of outputsList) {
      fee -= value;
      const payees = version === 0 && PAYMENTS.includes(scriptClass) ? addressesList : [];
      const mayBeOwn = payees.length === 1 && WALLET_PAYMENTS.includes(scriptClass);
      if (mayBeOwn && (await isOwnAddress(walletService, payees[0]))) continue;
      outputs.push({ address: payees.join(", ") || "[unrecognized script]", amount: value });
      spent += value;
    }
    return { total: spent + fee, outputs, inputs };
  };

  return {
    getNextAccount: async (key, passphrase, accountName) =>
      simpleRequest(key, method.nextAccount, { passphrase: passphraseBytes(passphrase), accountName }),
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
    setAccountPassphrase: async (key, accountNumber, accountPassphrase, newAccountPassphrase, walletPassphrase) =>
      simpleRequest(key, method.setAccountPassphrase, {
        accountNumber,
        accountPassphrase: accountPassphrase ? passphraseBytes(accountPassphrase) : undefined,
        newAccountPassphrase: passphraseBytes(newAccountPassphrase),
        walletPassphrase: walletPassphrase ? passphraseBytes(walletPassphrase) : undefined,
      }),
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
      const serializedTransaction = hexToBytes(unsignedTransaction);
      const { total, outputs, inputs } = await spending(walletService, serializedTransaction);
      await confirmations.signTx(total, outputs);
      onAccepted?.();
      return mappedRequest(walletService, method.signTransaction, { serializedTransaction }, (answer) => {
        const { unsignedInputIndexesList: unsignedInputIndexes } = answer;
        // the page could publish the transaction with this coin while the user still reads a total without its amount
        const isHidden = inputs.some(({ isOwn }, index) => !isOwn && !unsignedInputIndexes.includes(index));
        if (isHidden)
          throw new Error("The wallet has only now received a coin that this transaction spends. Try again.");
        return { transaction: rawToHex(answer.transaction), unsignedInputIndexes };
      });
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
    rescan: (key, beginHeight, beginHash) =>
      openStream(key, method.rescan, beginHeight === null ? { beginHash } : { beginHeight }),
  };
};
