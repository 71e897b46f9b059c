/** Encrypts stored secrets with a passphrase, even in this simulation: somebody may enter the seed of a real wallet. */
import { createCipheriv, createDecipheriv, randomBytes, scryptSync } from "node:crypto";

/** Salt, nonce, tag and encrypted bytes, as base64. */
export type Sealed = string;

const CIPHER = "aes-256-gcm";
const SALT = 16;
const NONCE = 12;
const TAG = 16;

const keyOf = (passphrase: Uint8Array, salt: Uint8Array): Buffer => scryptSync(passphrase, salt, 32, { N: 4096 });

export const seal = (secret: Uint8Array, passphrase: Uint8Array): Sealed => {
  const salt = randomBytes(SALT);
  const nonce = randomBytes(NONCE);
  const cipher = createCipheriv(CIPHER, keyOf(passphrase, salt), nonce);
  const sealed = Buffer.concat([cipher.update(secret), cipher.final()]);
  return Buffer.concat([salt, nonce, cipher.getAuthTag(), sealed]).toString("base64");
};

/** Returns undefined for a wrong passphrase. */
export const unseal = (sealed: Sealed, passphrase: Uint8Array): Buffer | undefined => {
  const bytes = Buffer.from(sealed, "base64");
  const nonce = bytes.subarray(SALT, SALT + NONCE);
  const decipher = createDecipheriv(CIPHER, keyOf(passphrase, bytes.subarray(0, SALT)), nonce);
  decipher.setAuthTag(bytes.subarray(SALT + NONCE, SALT + NONCE + TAG));
  try {
    return Buffer.concat([decipher.update(bytes.subarray(SALT + NONCE + TAG)), decipher.final()]);
  } catch {
    return undefined;
  }
};
