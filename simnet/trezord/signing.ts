/** Validates a transaction as a real device would, without trusting the application's data, and signs it. */

import type { HDKey } from "@scure/bip32";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { transactionHash } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import type { PreviousTransaction, SignTransaction } from "#proto/gen/trezor_pb.ts";
import { addressScript, draft, input, output, payToKey, serialize } from "#simnet/chain/build.ts";
import { hash160, signatureHashes, signInput } from "#simnet/chain/keys.ts";
import { Refusal } from "./dialogue.ts";

type KeyAt = (path: readonly number[]) => HDKey;

export const addressOf = (key: HDKey, params: ChainParams): string =>
  checkEncode(hash160(required(key.publicKey, "public key")), params.PubKeyHashAddrID);

/**
 * The script that pays to the hash of this key, used both to recognise the coins being spent and
 * to build outputs without an address.
 */
const scriptOf = (key: HDKey): Uint8Array => payToKey(hash160(required(key.publicKey, "public key")));

const readPrevious = ({ hash, version, lockTime, expiry, inputs, outputs }: PreviousTransaction) => {
  const transaction = {
    version,
    lockTime,
    expiry,
    inputs: inputs.map(({ previousHash, previousIndex, tree, sequence }) => ({
      prevTxId: previousHash,
      outputIndex: previousIndex,
      outputTree: tree,
      sequence,
    })),
    outputs: outputs.map(({ amount, scriptVersion, script }) => ({
      value: Number(amount),
      version: scriptVersion,
      script,
    })),
  };
  // The hash is computed again from the given fields, so an altered amount or script in a previous
  // transaction is noticed. The map in readTransaction can therefore rely on its keys.
  if (transactionHash(transaction) !== hash) throw new Refusal("Encountered invalid prevhash");
  return [hash, transaction] as const;
};

const CHANGE_BRANCH = 1;

/** The validated transaction: the payments that the owner has to confirm, and the fee. */
export const readTransaction = (
  { inputs, outputs, previousTransactions }: SignTransaction,
  params: ChainParams,
  keyAt: KeyAt,
) => {
  const previous = new Map(previousTransactions.map(readPrevious));
  const spent = inputs.map(({ previousHash, previousIndex, amount, path }) => {
    // The amount and script of a coin come from the checked previous transaction. The input's own
    // amount is only compared with it; otherwise a wrong amount would falsify the fee shown to the
    // owner.
    const coin = previous.get(previousHash)?.outputs[previousIndex];
    if (!coin) throw new Refusal("Previous transaction is missing");
    if (coin.value !== Number(amount)) throw new Refusal("Invalid amount specified");
    const key = keyAt(path);
    // The key at the given path must own the coin. If it did not, the signature made with it would
    // be useless.
    if (rawToHex(coin.script) !== rawToHex(scriptOf(key))) throw new Refusal("Input does not match its key");
    return { ...coin, privateKey: required(key.privateKey, "private key") };
  });
  // The inputs keep the order of the request, because sign() finds the spent coin of each input by
  // its index.
  const transaction = draft(
    inputs.map(({ previousHash, previousIndex, tree, sequence, amount }) => ({
      ...input({ hash: previousHash, index: previousIndex, value: Number(amount), tree }),
      sequence,
    })),
    outputs.map(({ amount, address, path }) =>
      output(Number(amount), address ? addressScript(address, params) : scriptOf(keyAt(path))),
    ),
  );
  const sum = (values: readonly { value: number }[]) => values.reduce((total, { value }) => total + value, 0);
  // The fee is not part of the request but what the outputs leave over: 500,000 atoms spent and
  // 497,000 paid out give 3,000. Zero is accepted, a negative fee is not.
  const fee = sum(spent) - sum(transaction.outputs);
  if (fee < 0) throw new Refusal("Not enough funds");
  const payments = outputs
    .filter(({ path }) => path.at(-2) !== CHANGE_BRANCH)
    .map(({ amount, address, path }) => ({
      atoms: Number(amount),
      address: address || addressOf(keyAt(path), params),
    }));
  // Returned as a function, so that the caller can ask the owner first. It writes the signatures
  // into the transaction, so serialize() has to come after the loop.
  const sign = (): Buffer => {
    const hashOfInput = signatureHashes(transaction);
    for (const [index, one] of transaction.inputs.entries()) {
      const { script, privateKey } = required(spent[index], "spent coin");
      one.sigScript = signInput(hashOfInput(index, script), privateKey);
    }
    return serialize(transaction);
  };
  return { payments, fee, sign };
};
