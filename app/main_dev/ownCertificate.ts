/** A key with its certificate, which only this process knows, for connections within this machine. */
import { generateKeyPairSync, sign } from "node:crypto";

/** Encodes a value as in every certificate (DER): its type, its length and its parts. */
const encode = (type: number, ...parts: (Uint8Array | string)[]): Buffer => {
  // Strings are taken as UTF-8 and byte arrays as they are, so parts that are already encoded nest
  // without change.
  const content = Buffer.concat(parts.map((part) => Buffer.from(part)));
  const { length } = content;
  // Up to 127, the length is a single byte. Above that, 0x81 or 0x82 first tells that one or two
  // bytes follow: 300 becomes 0x82, 0x01, 0x2c. Content must stay below 65536 bytes.
  const size = length < 128 ? [length] : length < 256 ? [0x81, length] : [0x82, length >> 8, length & 255];
  return Buffer.concat([Buffer.from([type, ...size]), content]);
};

const [INTEGER, BITS, ID, TEXT, DATE, LIST, SET] = [0x02, 0x03, 0x06, 0x0c, 0x17, 0x30, 0x31];
const ECDSA_WITH_SHA256 = encode(LIST, encode(ID, Buffer.from("2a8648ce3d040302", "hex")));
const COMMON_NAME = encode(ID, Buffer.from("550403", "hex"));
const NAME = encode(LIST, encode(SET, encode(LIST, COMMON_NAME, encode(TEXT, "Quelmont"))));
/**
 * Years from 50 on count as 19xx and lower ones as 20xx, so this runs from 1970 to the end of
 * 2049.
 */
const ALWAYS = encode(LIST, encode(DATE, "700101000000Z"), encode(DATE, "491231235959Z"));

export const createOwnCertificate = (): { key: string; cert: string } => {
  const { privateKey, publicKey } = generateKeyPairSync("ec", { namedCurve: "P-256" });
  const spki = publicKey.export({ type: "spki", format: "der" });
  // The same name is issuer and subject, as the key signs its own certificate.
  const signed = encode(LIST, encode(INTEGER, Buffer.of(1)), ECDSA_WITH_SHA256, NAME, ALWAYS, NAME, spki);
  // The leading zero says that no bits of the last byte are unused.
  const signature = encode(BITS, Buffer.of(0), sign("sha256", signed, privateKey));
  const content = encode(LIST, signed, ECDSA_WITH_SHA256, signature).toString("base64");
  return {
    key: privateKey.export({ type: "pkcs8", format: "pem" }).toString(),
    cert: `-----BEGIN CERTIFICATE-----\n${content.replace(/.{64}/g, "$&\n")}\n-----END CERTIFICATE-----\n`,
  };
};
