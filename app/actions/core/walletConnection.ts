import { wallet } from "#app/bridge.ts";
import { isTestNet } from "#app/selectors/index.ts";
import { type State, WalletClosed } from "#app/store/index.ts";

/**
 * What every service of the wallet daemon is opened with: whose daemon it is, where it listens, and the client's
 * identity, one text that holds both its key and its certificate.
 */
export const connectionOf = (state: State) => {
  const identity = wallet.getVaviduridGrpcKeyCert() ?? "";
  const { address, port } = state.grpc;
  return [isTestNet(state), state.daemon.walletName ?? "", address, port, identity, identity] as const;
};

/** The open wallet's own settings. Without a wallet there are none to read or write. */
export const walletConfigOf = (state: State) => {
  const { walletName } = state.daemon;
  if (!walletName) throw new WalletClosed();
  return wallet.getWalletCfg(isTestNet(state), walletName);
};
