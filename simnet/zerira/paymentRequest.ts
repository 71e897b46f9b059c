/**
 * Encodes payment requests as text: Bech32 of the fields and a signature, from which the payee's key is recovered. The
 * text begins with the network's name, and has a checksum against typing errors.
 */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { concatBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { bech32 } from "@scure/base";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";

export type PaymentRequest = {
  /** The payee's node key; like the hashes, in hexadecimal. */
  destination: string;
  paymentHash: string;
  paymentAddress: string;
  /** 0 when the payer chooses the amount. */
  atoms: number;
  /** The creation time in Unix seconds, and the number of seconds until the request expires. */
  timestamp: number;
  expiry: number;
  description: string;
};

const PREFIXES = { mainnet: "lntav", testnet: "lnttav" };
type NetworkName = keyof typeof PREFIXES;

const HASH_SIZE = 32;
const HEAD_SIZE = 16;
const SIGNATURE_SIZE = 65;

const digestOf = (prefix: string, fields: Uint8Array) => sha256(concatBytes(utf8ToBytes(prefix), fields));

export const encodeRequest = (
  { paymentHash, paymentAddress, atoms, timestamp, expiry, description }: Omit<PaymentRequest, "destination">,
  secret: Uint8Array,
  network: NetworkName,
): string => {
  const head = Buffer.alloc(HEAD_SIZE);
  head.writeUInt32BE(timestamp);
  head.writeUInt32BE(expiry, 4);
  head.writeBigUInt64BE(BigInt(atoms), 8);
  const fields = concatBytes(head, hexToBytes(paymentHash), hexToBytes(paymentAddress), utf8ToBytes(description));
  const prefix = PREFIXES[network];
  const signature = secp256k1.sign(digestOf(prefix, fields), secret, { prehash: false, format: "recovered" });
  return bech32.encode(prefix, bech32.toWords(concatBytes(fields, signature)), false);
};

/** Throws an error with the reason if the text is no payment request of this network. */
export const decodeRequest = (text: string, network: NetworkName): PaymentRequest => {
  const prefix = PREFIXES[network];
  let bytes: Buffer;
  try {
    const decoded = bech32.decode(text as `${string}1${string}`, false);
    if (decoded.prefix !== prefix) throw new Error(`it begins with "${decoded.prefix}" instead of "${prefix}"`);
    bytes = Buffer.from(bech32.fromWords(decoded.words));
    if (bytes.length < HEAD_SIZE + 2 * HASH_SIZE + SIGNATURE_SIZE) throw new Error("it is too short");
  } catch (error) {
    throw new Error(`invalid payment request: ${(error as Error).message}`);
  }
  const fields = bytes.subarray(0, -SIGNATURE_SIZE);
  const signature = bytes.subarray(-SIGNATURE_SIZE);
  const at = (start: number) => rawToHex(fields.subarray(start, start + HASH_SIZE));
  return {
    destination: rawToHex(secp256k1.recoverPublicKey(signature, digestOf(prefix, fields), { prehash: false })),
    timestamp: fields.readUInt32BE(),
    expiry: fields.readUInt32BE(4),
    atoms: Number(fields.readBigUInt64BE(8)),
    paymentHash: at(HEAD_SIZE),
    paymentAddress: at(HEAD_SIZE + HASH_SIZE),
    description: fields.subarray(HEAD_SIZE + 2 * HASH_SIZE).toString(),
  };
};

export const hasExpired = ({ timestamp, expiry }: Pick<PaymentRequest, "timestamp" | "expiry">): boolean =>
  Date.now() / 1000 > timestamp + expiry;
