/**
 * The page's only way out: the seven objects that the bridge publishes before the page's first script runs.
 * Whoever needs one imports it from here; nothing else reads the globals.
 */
import type { Bridge } from "#app/wallet/surface.ts";

export type { Bridge, WalletBridge } from "#app/wallet/surface.ts";

export const { fs, wallet, walletCrypto, dex, ln, civara, trezord } = globalThis as unknown as Bridge;
