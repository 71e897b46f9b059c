/** Converts keys and transactions to the format that a Ledger needs. */
import { sha256 } from "@noble/hashes/sha2.js";
import { createBase58check } from "@scure/base";
import type { DecodedTransactionRecord } from "#app/constants/records.ts";
import { hexReversedHashToArray, putUint8, putUint16, putUint32, putUint64 } from "./byteActions.ts";
import { DeviceError } from "./deviceError.ts";
import { blake256 } from "./walletCryptoModule.ts";

/** The coin type is the same on both networks. */
const accountPath = (account: number): string => `44'/42'/${account}'`;

/** The only account that a Ledger wallet uses. */
export const ACCOUNT_PATH = accountPath(0);

/** The path of an address's key. `branch` is 0 for receiving addresses and 1 for change. */
export const addressPath = (branch = 0, index = 0, account = 0): string => `${accountPath(account)}/${branch}/${index}`;

/** The two checksums of an extended key: the one that a Ledger appends, and the coin's own. */
const ledgerText = createBase58check(sha256);
const coinText = createBase58check(blake256);

/**
 * Replaces the key's checksum with the coin's. Throws when the key was damaged in transit or belongs to another
 * network.
 */
export const fixPubKeyChecksum = (key: string, isTestNet: boolean): string => {
  const bytes = ledgerText.decode(key);
  if (!key.startsWith(isTestNet ? "tpub" : "dpub")) {
    throw new DeviceError(`pubkey is not for ${isTestNet ? "testnet" : "mainnet"}`);
  }
  return coinText.encode(bytes);
};

type SpentTransaction = Pick<DecodedTransactionRecord, "version" | "inputs" | "outputs" | "lockTime" | "expiry">;

/** A previous transaction, from which the device reads an input's amount. */
export const inputToTx = ({ version, inputs, outputs, lockTime, expiry }: SpentTransaction) => ({
  version: putUint32(version),
  inputs: inputs.map(({ prevTxId, outputIndex, outputTree, sequence }) => ({
    prevout: Uint8Array.of(...hexReversedHashToArray(prevTxId), ...putUint32(outputIndex)),
    script: new Uint8Array(25),
    sequence: putUint32(sequence),
    tree: putUint8(outputTree),
  })),
  outputs: outputs.map(({ value, version, script }) => ({
    amount: putUint64(value),
    version: putUint16(version),
    script,
  })),
  locktime: putUint32(lockTime),
  nExpiryHeight: putUint32(expiry),
});

/** The serialized outputs. A device shows one output as the payment, and accepts the other as change. */
export const createPrefix = ({ outputs }: Pick<SpentTransaction, "outputs">): Uint8Array => {
  if (outputs.length > 2) throw new DeviceError("more than two outputs is not expected");
  const serialized = outputs.flatMap(({ value, version, script }) => [
    ...putUint64(value),
    ...putUint16(version),
    script.length,
    ...script,
  ]);
  return Uint8Array.of(outputs.length, ...serialized);
};
