/**
 * Decodes and signs a transaction on a Ledger. Amounts are taken only from the previous transactions, because the
 * signature covers their hashes.
 */

import type { HDKey } from "@scure/bip32";
import { decodeRawTransaction, transactionHash } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import type { SignTransaction } from "#proto/gen/ledger_pb.ts";
import type { Draft } from "#simnet/chain/build.ts";
import { draft, input, payToKey, serialize } from "#simnet/chain/build.ts";
import { hash160, signatureHashes, signInput } from "#simnet/chain/keys.ts";
import { readSpends } from "#simnet/chain/transactions.ts";

/** Wraps the serialized outputs in a transaction without inputs, so that the normal decoder can read them. */
const readOutputs = (outputs: Uint8Array): Draft["outputs"] => {
  const withoutWitness = [1, 0, 1, 0];
  const noInputs = 0;
  const lockTimeAndExpiry = new Uint8Array(8);
  return decodeRawTransaction(Uint8Array.of(...withoutWitness, noInputs, ...outputs, ...lockTimeAndExpiry)).outputs;
};

export const readTransaction = (request: SignTransaction, keyAt: (path: readonly number[]) => HDKey) => {
  const previous = request.previousTransactions.map((bytes) => {
    const raw = Buffer.from(bytes);
    const transaction = decodeRawTransaction(raw);
    const { kind } = readSpends(raw);
    return {
      ...transaction,
      hash: transactionHash(transaction),
      tree: kind === "regular" || kind === "coinbase" ? 0 : 1,
    };
  });
  const inputs = request.inputs.map(({ previous: place, outputIndex: index, path }) => {
    const { hash, tree, outputs } = previous[place];
    return { ...outputs[index], hash, tree, index, key: keyAt(path) };
  });
  const outputs = readOutputs(request.outputs);
  const transaction = {
    ...draft(
      inputs.map(({ hash, tree, index, value }) => input({ hash, tree, index, value })),
      outputs,
      request.expiry,
    ),
    lockTime: request.lockTime,
  };
  const change =
    request.changePath.length > 0 && payToKey(hash160(required(keyAt(request.changePath).publicKey, "public key")));
  const sum = (list: readonly { value: number }[]) => list.reduce((total, { value }) => total + value, 0);
  return {
    /** All outputs that the owner must confirm: those that do not return to the wallet. */
    payments: outputs.filter(({ script }) => !change || Buffer.compare(script, change) !== 0),
    fee: sum(inputs) - sum(outputs),
    signed: (): Uint8Array => {
      const hashOfInput = signatureHashes(transaction);
      for (const [place, { script, key }] of inputs.entries()) {
        transaction.inputs[place].sigScript = signInput(
          hashOfInput(place, script),
          required(key.privateKey, "private key"),
        );
      }
      return serialize(transaction);
    },
  };
};
