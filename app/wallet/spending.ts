/**
 * What a transaction takes out of the wallet, according to the daemon that will sign it. The user confirms this before
 * signing, so nothing here may trust the page.
 */
import { IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { errorCode } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import { mappedRequest, sameDaemonClient, simpleRequest } from "#app/middleware/grpcClient.ts";
import {
  DecodeMessageService,
  DecodedTransaction_ScriptClass as ScriptClass,
  TransactionDetails_TransactionType as TransactionType,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import type { SpentOutput } from "./confirmation.ts";

const { method } = WalletService;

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

const isOwnAddress = async (key: ClientKey, address: string) => {
  const { isValid, isMine, accountNumber } = await simpleRequest(key, method.validateAddress, { address });
  // payments to individually imported keys count as spent
  return isValid && isMine && accountNumber < IMPORTED_ACCOUNT_NUMBER;
};

type Inputs = { previousTransactionHash: Uint8Array; previousTransactionIndex: number }[];

/**
 * The sum of the spent coins, from the wallet itself: signatures do not cover the amounts in the transaction, so the page could
 * state lower ones and hide a fee.
 *
 * Throws unless the wallet knows all of them. The page could withhold the payment in which it received one, have the others
 * signed while that one seems to be somebody else's, and the other way round later: the signatures fit together.
 */
const sumInputs = async (key: ClientKey, inputs: Inputs) => {
  const known = new Map<string, ReturnType<typeof ownCoins>>();
  const amounts = inputs.map(async ({ previousTransactionHash, previousTransactionIndex }) => {
    const hash = rawHashToHex(previousTransactionHash);
    const coins = known.get(hash) ?? ownCoins(key, previousTransactionHash);
    known.set(hash, coins);
    const amount = (await coins).get(previousTransactionIndex);
    if (amount === undefined) throw new Error("This transaction spends a coin that is not in the wallet");
    return amount;
  });
  return (await Promise.all(amounts)).reduce((sum, amount) => sum + amount, 0);
};

/** What a transaction takes out of the wallet: the outputs to others, and their sum with the fee. */
export const readSpending = async (walletService: ClientKey, transaction: Uint8Array) => {
  // decoded by the daemon that will sign the transaction
  const decoder = await sameDaemonClient(walletService, WalletService.typeName, DecodeMessageService.typeName);
  const { inputsList, outputsList, transactionType } = await mappedRequest(
    decoder,
    DecodeMessageService.method.decodeRawTransaction,
    { serializedTransaction: transaction },
    (answer) => required(answer.transaction, "transaction in the answer"),
  );
  // an ordinary output of a ticket can never be spent, also if it pays the wallet
  if (transactionType !== TransactionType.REGULAR) throw new Error("Only ordinary payments can be signed here");
  let fee = await sumInputs(walletService, inputsList);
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
  return { total: spent + fee, outputs };
};
