/**
 * The bridge to the main process and the daemons: the seven objects that the preload script exposes before the page's
 * first script runs. Import them from here; no other module reads the globals.
 */
import type { Bridge } from "#app/wallet/surface.ts";

export type { Bridge, WalletBridge } from "#app/wallet/surface.ts";

export const { fs, wallet, walletCrypto, dex, ln, civara, trezord } = globalThis as unknown as Bridge;
