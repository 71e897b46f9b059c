/** The part of the bridge's benchmark that runs in the page. */
import { balancesStats } from "#app/actions/statistics/balanceHistory.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import type { WalletBridge } from "#app/wallet/surface.ts";

declare const wallet: WalletBridge;

/** Reads the whole history as records; returns their number and the time. */
const readHistory = async (walletService: ClientKey) => {
  const start = performance.now();
  let records = 0;
  await streamHistory(wallet, walletService, 1, 10_000_000, 0, (mined) => {
    records += mined.length;
  });
  return { records, ms: performance.now() - start };
};

/** Calculates the balances after every event of the history; returns their number and the time. */
const readBalances = async (walletService: ClientKey) => {
  const store = configureStore({}, createPageHistory());
  store.dispatch({ type: "GETWALLETSERVICE_SUCCESS", walletService });
  store.dispatch({ type: "GETBESTBLOCK_SUCCESS", ...(await wallet.bestBlock(walletService)) });
  const start = performance.now();
  let points = 0;
  await new Promise<void>((endFunction, errorFunction) => {
    const progressFunction = () => {
      points += 1;
    };
    store.dispatch(balancesStats({ startFunction: () => {}, progressFunction, endFunction, errorFunction }));
  });
  return { points, ms: performance.now() - start };
};

Object.assign(globalThis, { readHistory, readBalances });
