/** The page's half of the bridge's benchmark. */
import type { ClientKey } from "#app/constants/records.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import type { WalletBridge } from "#app/wallet/surface.ts";

declare const wallet: WalletBridge;

/** Reads the whole history as records; gives their number and the time that it took. */
const readHistory = async (walletService: ClientKey) => {
  const start = performance.now();
  let records = 0;
  await streamHistory(wallet, walletService, 1, 10_000_000, 0, (mined) => {
    records += mined.length;
  });
  return { records, ms: performance.now() - start };
};

Object.assign(globalThis, { readHistory });
