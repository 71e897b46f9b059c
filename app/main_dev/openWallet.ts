/** What the page asks the main process to remember of the open wallet, so that a reloaded page finds it again. */
import type { SelectedWallet } from "#app/constants/channels.ts";

let selectedWallet: SelectedWallet | null = null;
let heightIsSynced: boolean | undefined;

export const setSelectedWallet = (wallet: SelectedWallet | null): true => {
  selectedWallet = wallet;
  return true;
};
export const getSelectedWallet = (): SelectedWallet | null => selectedWallet;

export const setHeightSynced = (isSynced: boolean): true => {
  heightIsSynced = isSynced;
  return true;
};
export const getHeightSynced = (): boolean | undefined => heightIsSynced;
