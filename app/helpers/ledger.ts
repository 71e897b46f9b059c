/** What a Ledger wants to know about keys and transactions, in its form. */
import { sha256 } from "@noble/hashes/sha2.js";
import { createBase58check } from "@scure/base";
import type { DecodedTransactionRecord } from "#app/constants/records.ts";
import { hexReversedHashToArray, putUint8, putUint16, putUint32, putUint64 } from "./byteActions.ts";
import { DeviceError } from "./deviceError.ts";
import { blake256 } from "./walletCryptoModule.ts";

/** The coin type is the same on both networks. */
const accountPath = (account: number): string => `44'/42'/${account}'`;

/** The account that a device's wallet is made from. */
export const ACCOUNT_PATH = accountPath(0);

/** Where an address has its key: on the branch of receiving addresses (0) or of change (1). */
export const addressPath = (branch = 0, index = 0, account = 0): string => `${accountPath(account)}/${branch}/${index}`;

/** The checksum that a Ledger puts behind a key, and the coin's own. */
const ledgerText = createBase58check(sha256);
const coinText = createBase58check(blake256);

/** Replaces the key's checksum with the coin's. Fails when the key was damaged on its way or is another network's. */
export const fixPubKeyChecksum = (key: string, isTestNet: boolean): string => {
  const bytes = ledgerText.decode(key);
  if (!key.startsWith(isTestNet ? "tpub" : "dpub")) {
    throw new DeviceError(`pubkey is not for ${isTestNet ? "testnet" : "mainnet"}`);
  }
  return coinText.encode(bytes);
};

type SpentTransaction = Pick<DecodedTransactionRecord, "version" | "inputs" | "outputs" | "lockTime" | "expiry">;

/** A previous transaction, from which the device learns what an input is worth. */
export const inputToTx = ({ version, inputs, outputs, lockTime, expiry }: SpentTransaction) => ({
  version: putUint32(version),
  inputs: inputs.map(({ prevTxId, outputIndex, outputTree, sequence }) => ({
    prevout: Uint8Array.of(...hexReversedHashToArray(prevTxId), ...putUint32(outputIndex)),
    script: new Uint8Array(25),
    sequence: putUint32(sequence),
    tree: putUint8(outputTree),
  })),
  outputs: outputs.map(({ value, script }) => ({ amount: putUint64(value), script })),
  locktime: putUint32(lockTime),
  nExpiryHeight: putUint32(expiry),
});

/** The serialized outputs. A device shows one payment, and takes the other output for the change. */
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
