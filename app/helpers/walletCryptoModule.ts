import { blake256 as digest } from "@noble/hashes/blake1.js";

/** BLAKE-256, the 14-round finalist of the SHA-3 competition: neither BLAKE2 nor BLAKE3. */
export const blake256 = (bytes: Uint8Array): Uint8Array => digest(bytes);
