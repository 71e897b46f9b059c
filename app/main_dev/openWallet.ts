/** What the main process remembers of the open wallet for the page, so that a reloaded page finds it again. */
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
