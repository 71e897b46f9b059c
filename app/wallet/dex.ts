import { basename, dirname, resolve } from "node:path";
import { isWalletPath } from "#app/config/paths.ts";
import { COIN_ASSET } from "#app/constants/tavrel.ts";
import type { Credentials } from "./credentials.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { DexBridge } from "./surface/dex.ts";

/** Any other server could pass on the password that it is given, and would receive the coins of the trades. */
const isWalletCertificate = (file: string): boolean =>
  basename(file) === "rpc.cert" && [true, false].some((testnet) => isWalletPath(testnet, dirname(file)));

/** The exchange library runs in the main process: every function here invokes a channel. */
export const dexCalls = (
  { invoke, invocable }: MainProcess,
  { exchangePassword }: Pick<Credentials, "exchangePassword">,
): DexBridge => ({
  start: invocable("start-dex"),
  stop: invocable("stop-dex"),
  checkInit: invocable("check-init-dex"),
  init: invocable("init-dex"),
  login: invocable("login-dex"),
  logout: invocable("logout-dex"),
  exportSeed: invocable("export-seed-dex"),
  createWallet: async (asset, type, walletPass, appPass, account, rpcUser, rpcPass, rpcListen, givenCert) => {
    // the given path could lead to another certificate through a link and `..`
    const rpcCert = resolve(givenCert);
    const isCoinWallet = asset === COIN_ASSET;
    if (isCoinWallet && !isWalletCertificate(rpcCert)) throw new Error(`${rpcCert} is not the certificate of a wallet`);
    const password = isCoinWallet ? exchangePassword.reveal(rpcPass) : rpcPass;
    const settings = [rpcUser, password, rpcListen, rpcCert] as const;
    return invoke("create-wallet-dex", asset, type, walletPass, appPass, account, ...settings);
  },
  user: invocable("user-dex"),
  launchWindow: invocable("launch-dex-window"),
  setWalletPassword: invocable("set-wallet-password-dex"),
});
