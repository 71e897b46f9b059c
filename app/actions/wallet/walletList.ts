/** The wallets of the chosen network, and the colours of their cards. */
import { wallet } from "#app/bridge.ts";
import type { AvailableWallet, SelectedWallet } from "#app/constants/channels.ts";
import { DISPLAY_WALLET_GRADIENT } from "#app/constants/config.ts";
import { TESTNET } from "#app/constants/quelmont.ts";
import { preDefinedGradients } from "#app/helpers/displayWalletGradients.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { isTestNet, network } from "#app/selectors/index.ts";
import { type Command, ofApplication } from "#app/store/index.ts";

export type WalletList = { availableWallets: AvailableWallet[]; previousWallet?: SelectedWallet };

export const getAvailableWallets = (): Command<WalletList> =>
  ofApplication(async (dispatch, getState) => {
    const availableWallets = await wallet.getAvailableWallets(network(getState()));
    const previousWallet = (await wallet.getPreviousWallet()) ?? undefined;
    dispatch({ type: "AVAILABLE_WALLETS", availableWallets, previousWallet });
    return { availableWallets, previousWallet };
  });

const colour = (number: number) => `#${number.toString(16).padStart(6, "0")}`;

/** Returns two colours, the second the exact opposite of the first. */
export const generateRandomGradient = (): string => {
  const first = Math.floor(Math.random() * 0xffffff);
  return `linear-gradient(${colour(first)} 0%, ${colour(first ^ 0xffffff)} 100%)`;
};

/** Assigns unique colours to each wallet that has none, starting with the one opened last. */
export const checkDisplayWalletGradients = (wallets: readonly AvailableWallet[]): Command =>
  ofApplication(async (dispatch, getState) => {
    const used = new Set(wallets.map(({ displayWalletGradient }) => displayWalletGradient));
    const free = preDefinedGradients.filter((gradient) => !used.has(gradient));
    const plain = wallets
      .filter(({ displayWalletGradient }) => !displayWalletGradient)
      .sort((a, b) => (b.lastAccess ?? 0) - (a.lastAccess ?? 0));
    if (plain.length === 0) return;
    for (const { wallet: name } of plain) {
      const gradient = free.shift() ?? generateRandomGradient();
      wallet.getWalletCfg(isTestNet(getState()), name).set(DISPLAY_WALLET_GRADIENT, gradient);
    }
    await dispatch(getAvailableWallets());
  });

/** Removes what a creation that failed or was given up has left: never a database or other data. */
export const removeUnfinishedWallet = ({ value, network }: Pick<SelectedWallet, "value" | "network">): Command =>
  ofApplication(async (dispatch) => {
    await wallet.removeUnfinishedWallet(value.wallet, network === TESTNET);
    await dispatch(getAvailableWallets());
  });

/** Deletes the wallet's directory, once the user has confirmed it. */
export const removeWallet = ({ value, network }: Pick<SelectedWallet, "value" | "network">): Command =>
  ofApplication(async (dispatch) => {
    try {
      await wallet.removeWallet(value.wallet, network === TESTNET);
      dispatch({ type: "WALLETREMOVED" });
      await dispatch(getAvailableWallets());
    } catch (error) {
      if (hasReason(error, "DECLINED")) return;
      console.error(error);
      dispatch({ type: "WALLETREMOVED_FAILED", error });
    }
  });
