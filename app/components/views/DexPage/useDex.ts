import {
  checkInitDexAttempt,
  confirmDexSeed,
  dexAccount,
  dexActive,
  dexEnabled,
  dexInit,
  dexLacksPort,
  dexReady,
  dexVAVIduridRunning,
  loggedInDex,
  startDexAttempt,
  startWalletServiceAttempt,
} from "#app/selectors/index.ts";
import type { State } from "#app/store/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The first missing step of the setup, or "view". */
const stepOf = (state: State) => {
  if (!dexEnabled(state)) return "enable";
  if (dexLacksPort(state)) return "lacksPort";
  // the client is the last program that a wallet starts
  if ([startWalletServiceAttempt, startDexAttempt, checkInitDexAttempt].some((isRunning) => isRunning(state))) {
    return "starting";
  }
  if (!dexActive(state)) return "error";
  if (!dexInit(state)) return "init";
  // from now on the user logs in in the exchange's own window
  if (dexReady(state)) return "view";
  if (!loggedInDex(state)) return "login";
  if (!confirmDexSeed(state)) return "confirmSeed";
  if (dexVAVIduridRunning(state)) return "view";
  return dexAccount(state) ? "createWallet" : "createAccount";
};

export type DexStep = ReturnType<typeof stepOf>;

export const useDex = (): DexStep => useSelector(stepOf);
