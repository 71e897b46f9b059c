import { wallet } from "#app/bridge.ts";
import { isTestNet } from "#app/selectors/index.ts";
import { type State, WalletClosed } from "#app/store/index.ts";

/**
 * The arguments that open every service of the wallet daemon: the wallet's name, the daemon's address, and the client's
 * key and certificate in one text.
 */
export const connectionOf = (state: State) => {
  const identity = wallet.getVaviduridGrpcKeyCert() ?? "";
  const { address, port } = state.grpc;
  return [isTestNet(state), state.daemon.walletName ?? "", address, port, identity, identity] as const;
};

/** The open wallet's own settings file. Without an open wallet there is nothing to read or write. */
export const walletConfigOf = (state: State) => {
  const { walletName } = state.daemon;
  if (!walletName) throw new WalletClosed();
  return wallet.getWalletCfg(isTestNet(state), walletName);
};
