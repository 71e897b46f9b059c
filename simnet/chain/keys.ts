/**
 * Keys of the network's wallets and its own purse, and what they sign. Nobody here checks a transaction's signatures,
 * only whose key an input shows; a signature has the right form and size and belongs to its key.
 */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { ripemd160 } from "@noble/hashes/legacy.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { concatBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { createBase58check } from "@scure/base";
import { HDKey } from "@scure/bip32";
import { type ChainParams, MainNetParams } from "#app/constants/tavrel.ts";
import { blake256 } from "#app/helpers/walletCryptoModule.ts";

/** The hash that an address or an output script names a public key by. */
export const hash160 = (publicKey: Uint8Array): Uint8Array => ripemd160(blake256(publicKey));

// The coin's texts end in a checksum of its own hash, the key library's in one of SHA-256.
const coinText = createBase58check(blake256);
const libraryText = createBase58check(sha256);

/** What the texts of extended keys begin with. Private ones never leave the wallet daemon. */
const versionsOf = ({ HDCoinType }: ChainParams) => ({
  public: HDCoinType === MainNetParams.HDCoinType ? 0x02fda926 : 0x043587d1,
  private: 0x0488ade4,
});

/** m / 44' / coin type' / account', where a wallet's addresses begin. */
export const accountKey = (seed: Uint8Array, params: ChainParams, account: number): HDKey =>
  HDKey.fromMasterSeed(seed, versionsOf(params)).derive(`m/44'/${params.HDCoinType}'/${account}'`);

export const extendedPublicKey = (key: HDKey): string => coinText.encode(libraryText.decode(key.publicExtendedKey));
export const extendedPrivateKey = (key: HDKey): string => coinText.encode(libraryText.decode(key.privateExtendedKey));

/** Reads either kind of the network's extended keys. Fails on any other text. */
export const readExtendedKey = (text: string, params: ChainParams): HDKey => {
  const key = libraryText.encode(coinText.decode(text));
  // wallets made earlier keep their keys as the library writes them by itself
  return key.startsWith("xpub") ? HDKey.fromExtendedKey(key) : HDKey.fromExtendedKey(key, versionsOf(params));
};

const PRIVATE_KEY = 0x80;
const OF_COMPRESSED_PUBLIC_KEY = 0x01;

export const writePrivateKey = (privateKey: Uint8Array): string =>
  coinText.encode(Uint8Array.of(PRIVATE_KEY, ...privateKey, OF_COMPRESSED_PUBLIC_KEY));

/** A single private key in the wallet import format. Fails on any other text. */
export const readPrivateKey = (text: string): Uint8Array => {
  const bytes = coinText.decode(text);
  if (bytes.length !== 34 || bytes[0] !== PRIVATE_KEY) throw new Error("malformed private key");
  return bytes.slice(1, 33);
};

export const publicKeyOf = (privateKey: Uint8Array): Uint8Array => secp256k1.getPublicKey(privateKey);

const SIGN_ALL = 0x01;

/** Signature and public key, as the input of a transaction shows them. */
export const signatureScript = (signature: Uint8Array, publicKey: Uint8Array): Uint8Array =>
  Uint8Array.of(signature.length + 1, ...signature, SIGN_ALL, publicKey.length, ...publicKey);

/** The public key that an input shows; nothing when it is not signed. */
export const shownPublicKey = (script: Uint8Array): Uint8Array | undefined => {
  const at = script[0] + 1;
  return script.length > 34 && script.length === at + 1 + script[at] ? script.subarray(at + 1) : undefined;
};

/** Signs one input: `prefix` is the transaction without its witness, `spent` the script of the output spent. */
export const signInput = (prefix: Uint8Array, index: number, spent: Uint8Array, privateKey: Uint8Array): Uint8Array => {
  const digest = blake256(concatBytes(prefix, Uint8Array.of(index, index >> 8), spent));
  const signature = secp256k1.sign(digest, privateKey, { prehash: false, format: "der" });
  return signatureScript(signature, publicKeyOf(privateKey));
};

// ---- Messages

const digestOf = (message: string): Uint8Array => blake256(utf8ToBytes(`Tavrel Signed Message:\n${message}`));

/** 65 bytes, from which the public key can be found again. */
export const signMessage = (message: string, privateKey: Uint8Array): Uint8Array =>
  secp256k1.sign(digestOf(message), privateKey, { prehash: false, format: "recovered" });

/** The hash of the key that signed; nothing for bytes that are no signature of the message. */
export const messageSigner = (message: string, signature: Uint8Array): Uint8Array | undefined => {
  try {
    return hash160(secp256k1.recoverPublicKey(signature, digestOf(message), { prehash: false }));
  } catch {
    return undefined;
  }
};
