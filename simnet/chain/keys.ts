/** Keys of the network's wallets and of its faucet: their text formats, signing, and verification. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { equalBytes } from "@noble/curves/utils.js";
import { ripemd160 } from "@noble/hashes/legacy.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { concatBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { createBase58check } from "@scure/base";
import { HDKey } from "@scure/bip32";
import { type ChainParams, MainNetParams } from "#app/constants/tavrel.ts";
import { putUint16, putUint32 } from "#app/helpers/byteActions.ts";
import { selializeNoWitnessEncode, type TransactionPrefix } from "#app/helpers/msgTx.ts";
import { writeVarInt } from "#app/helpers/varInt.ts";
import { blake256 } from "#app/helpers/walletCryptoModule.ts";

/** The hash of a public key in an address or an output script. */
export const hash160 = (publicKey: Uint8Array): Uint8Array => ripemd160(blake256(publicKey));

// Addresses and keys of this coin contain a BLAKE-256 checksum, but the key library expects one of SHA-256.
const coinText = createBase58check(blake256);
const libraryText = createBase58check(sha256);

/** The version bytes of extended keys. The private ones need not differ: private keys never leave the wallet daemon. */
const versionsOf = ({ HDCoinType }: ChainParams) => ({
  public: HDCoinType === MainNetParams.HDCoinType ? 0x02fda926 : 0x043587d1,
  private: 0x0488ade4,
});

/** m / 44' / coin type' / account', the parent of a wallet's addresses. */
export const accountKey = (seed: Uint8Array, params: ChainParams, account: number): HDKey =>
  HDKey.fromMasterSeed(seed, versionsOf(params)).derive(`m/44'/${params.HDCoinType}'/${account}'`);

export const extendedPublicKey = (key: HDKey): string => coinText.encode(libraryText.decode(key.publicExtendedKey));
export const extendedPrivateKey = (key: HDKey): string => coinText.encode(libraryText.decode(key.privateExtendedKey));

/** Parses a public or private extended key of the network. Throws for any other text. */
export const readExtendedKey = (text: string, params: ChainParams): HDKey => {
  const key = libraryText.encode(coinText.decode(text));
  // older wallets stored their keys in the library's own format
  return key.startsWith("xpub") ? HDKey.fromExtendedKey(key) : HDKey.fromExtendedKey(key, versionsOf(params));
};

const PRIVATE_KEY = 0x80;
const OF_COMPRESSED_PUBLIC_KEY = 0x01;

export const writePrivateKey = (privateKey: Uint8Array): string =>
  coinText.encode(Uint8Array.of(PRIVATE_KEY, ...privateKey, OF_COMPRESSED_PUBLIC_KEY));

/** Parses a private key in the wallet import format. Throws for any other text. */
export const readPrivateKey = (text: string): Uint8Array => {
  const bytes = coinText.decode(text);
  if (bytes.length !== 34 || bytes[0] !== PRIVATE_KEY) throw new Error("malformed private key");
  return bytes.slice(1, 33);
};

export const publicKeyOf = (privateKey: Uint8Array): Uint8Array => secp256k1.getPublicKey(privateKey);

// ---- Transactions

/** The only signature type that wallets use: it covers all inputs and all outputs. */
const SIGN_ALL = 0x01;

/**
 * The serialization type of the second signed part: the scripts of the spent outputs, without amounts or signatures.
 */
const SERTYPE_SIGNED_SCRIPTS = 3;

/**
 * The hash that the key of an input signs: it covers the transaction's prefix, and the script of the output that this
 * input spends. The prefix is hashed once for all inputs.
 */
export const signatureHashes = (transaction: TransactionPrefix): ((index: number, spent: Uint8Array) => Uint8Array) => {
  const { version, inputs } = transaction;
  const prefixHash = blake256(selializeNoWitnessEncode(transaction));
  const start = concatBytes(putUint16(version), putUint16(SERTYPE_SIGNED_SCRIPTS), writeVarInt(inputs.length));
  return (index, spent) => {
    // every other input has an empty script: one zero byte
    const others = [new Uint8Array(index), new Uint8Array(inputs.length - index - 1)];
    const scriptsHash = blake256(concatBytes(start, others[0], writeVarInt(spent.length), spent, others[1]));
    return blake256(concatBytes(putUint32(SIGN_ALL), prefixHash, scriptsHash));
  };
};

/** The script of an input, which contains the signature and the public key. */
export const signatureScript = (signature: Uint8Array, publicKey: Uint8Array): Uint8Array =>
  Uint8Array.of(signature.length + 1, ...signature, SIGN_ALL, publicKey.length, ...publicKey);

/** Signs an input, given its value from `signatureHashes`. */
export const signInput = (hash: Uint8Array, privateKey: Uint8Array): Uint8Array =>
  signatureScript(secp256k1.sign(hash, privateKey, { prehash: false, format: "der" }), publicKeyOf(privateKey));

/** Whether a signature script contains the key with this hash, and that key's signature of `hash`. */
export const isSignedBy = (keyHash: Uint8Array, script: Uint8Array, hash: Uint8Array): boolean => {
  const signatureEnd = script[0];
  const publicKey = script.subarray(signatureEnd + 2);
  if (script[signatureEnd] !== SIGN_ALL || script[signatureEnd + 1] !== publicKey.length) return false;
  if (!equalBytes(hash160(publicKey), keyHash)) return false;
  try {
    const signature = script.subarray(1, signatureEnd);
    return secp256k1.verify(signature, hash, publicKey, { prehash: false, format: "der" });
  } catch {
    // malformed bytes are an invalid signature
    return false;
  }
};

// ---- Messages

const digestOf = (message: string): Uint8Array => blake256(utf8ToBytes(`Tavrel Signed Message:\n${message}`));

/** A signature of 65 bytes, from which the public key can be recovered. */
export const signMessage = (message: string, privateKey: Uint8Array): Uint8Array =>
  secp256k1.sign(digestOf(message), privateKey, { prehash: false, format: "recovered" });

/** Returns the hash of the key that signed, or undefined for an invalid signature. */
export const messageSigner = (message: string, signature: Uint8Array): Uint8Array | undefined => {
  try {
    return hash160(secp256k1.recoverPublicKey(signature, digestOf(message), { prehash: false }));
  } catch {
    return undefined;
  }
};
