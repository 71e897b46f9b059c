/**
 * Addresses and extended public keys are Base58 text that ends in a checksum: the first four bytes of BLAKE-256 applied
 * twice. The validating functions return an error code and the creating ones a record; none of them throws.
 */
import { createBase58check } from "@scure/base";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import {
  type AddressId,
  type ChainParams,
  ripemd160Size,
  STEcdsaSecp256k1,
  STEd25519,
  STSchnorrSecp256k1,
} from "#app/constants/tavrel.ts";
import { blake256 } from "./walletCryptoModule.ts";

export const ERR_INVALID_ADDR_EMPTY = "ERR_INVALID_ADDR_EMPTY";
export const ERR_INVALID_ADDR_TOOSHORT = "ERR_INVALID_ADDR_TOOSHORT";
export const ERR_INVALID_ADDR_TOOLONG = "ERR_INVALID_ADDR_TOOLONG";
export const ERR_INVALID_ADDR_NETWORKPREFIX = "ERR_INVALID_ADDR_NETWORKPREFIX";
export const ERR_INVALID_ADDR_CHECKSUM = "ERR_INVALID_ADDR_CHECKSUM";
export const ERR_INVALID_MASTER_PUB_KEY = "ERR_INVALID_MASTER_PUB_KEY";
export const ERR_INVALID_MASTERPUB_CHECKSUM = "ERR_INVALID_MASTERPUB_CHECKSUM";

export type AddressError =
  | typeof ERR_INVALID_ADDR_EMPTY
  | typeof ERR_INVALID_ADDR_TOOSHORT
  | typeof ERR_INVALID_ADDR_TOOLONG
  | typeof ERR_INVALID_ADDR_NETWORKPREFIX
  | typeof ERR_INVALID_ADDR_CHECKSUM;

export type MasterPubKeyError = typeof ERR_INVALID_MASTER_PUB_KEY | typeof ERR_INVALID_MASTERPUB_CHECKSUM;

const base58check = createBase58check(blake256);

// The maximum length: decoding takes time quadratic in the text's length. An extended key has 111 characters.
const LONGEST_TEXT = 1000;

const hasValidChecksum = (text: string): boolean => {
  if (text.length > LONGEST_TEXT) return false;
  try {
    base58check.decode(text);
    return true;
  } catch {
    return false;
  }
};

/**
 * Returns null for a valid address of the network, of any type. For an unknown network name the first letter is not
 * checked.
 */
export const isValidAddress = (address: string | null | undefined, network: string): AddressError | null => {
  if (!address?.trim()) return ERR_INVALID_ADDR_EMPTY;
  if (address.length < 25) return ERR_INVALID_ADDR_TOOSHORT;
  if (address.length > 36) return ERR_INVALID_ADDR_TOOLONG;
  if ((network === TESTNET && address[0] !== "T") || (network === MAINNET && address[0] !== "D")) {
    return ERR_INVALID_ADDR_NETWORKPREFIX;
  }
  return hasValidChecksum(address) ? null : ERR_INVALID_ADDR_CHECKSUM;
};

/** Returns null for any Base58 text with a valid checksum: the wallet daemon checks which key it contains. */
export const isValidMasterPubKey = (key: string | null | undefined): MasterPubKeyError | null => {
  if (!key?.trim()) return ERR_INVALID_MASTER_PUB_KEY;
  return hasValidChecksum(key) ? null : ERR_INVALID_MASTERPUB_CHECKSUM;
};

export const checkEncode = (payload: Uint8Array, networkId: AddressId | Uint8Array): string => {
  const bytes = new Uint8Array(networkId.length + payload.length);
  bytes.set(networkId);
  bytes.set(payload, networkId.length);
  return base58check.encode(bytes);
};

const pubKeyHashIds = {
  [STEcdsaSecp256k1]: "PubKeyHashAddrID",
  [STEd25519]: "PKHEdwardsAddrID",
  [STSchnorrSecp256k1]: "PKHSchnorrAddrID",
} as const;

const WRONG_LENGTH = `pkHash must be ${ripemd160Size} bytes`;

export const newAddressPubKeyHash = (
  hash: Uint8Array,
  params: ChainParams,
  signatureType: number,
): string | { error: string } => {
  const id = pubKeyHashIds[signatureType as keyof typeof pubKeyHashIds];
  if (!id) return { error: "unknown signature algorithm" };
  return hash.length === ripemd160Size ? checkEncode(hash, params[id]) : { error: WRONG_LENGTH };
};

/** Returns the address, or on failure the error message in its place. */
export const newAddressScriptHashFromHash = (hash: Uint8Array, params: ChainParams): string =>
  hash.length === ripemd160Size ? checkEncode(hash, params.ScriptHashAddrID) : WRONG_LENGTH;
