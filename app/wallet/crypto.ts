/** The hash function of the page's address codec. */
import { blake256 as digest } from "#app/helpers/walletCryptoModule.ts";
import type { WalletCryptoBridge } from "./surface/crypto.ts";

export const blake256: WalletCryptoBridge["blake256"] = (data) =>
  digest(typeof data === "string" ? new TextEncoder().encode(data) : data);

export const walletCrypto: WalletCryptoBridge = { blake256 };
