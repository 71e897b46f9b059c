/**
 * Starts a wallet's daemon, reads the wallet's own settings and opens it.
 *
 * The wallet's session starts here, after the previous wallet has closed. From then on every step belongs to that
 * session, so closing the wallet at any time also cancels the start.
 */
import { fs, wallet } from "#app/bridge.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import * as keys from "#app/constants/config.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { isTestNet, network } from "#app/selectors/index.ts";
import { type Command, ofApplication, type Step, WalletClosed } from "#app/store/index.ts";
import { changeWallet } from "../core/walletChanges.ts";
import { disableLedger, enableLedger } from "../ledger/ledgerDevice.ts";
import { disableTrezor, enableTrezor } from "../trezor/connection.ts";
import { stopUnfinishedWallet } from "./walletClosing.ts";
import { setSelectedWallet } from "./walletLoader.ts";
import { openWalletAttempt } from "./walletOpening.ts";
import { getVersionServiceAttempt } from "./walletVersion.ts";

/** Reads a wallet's settings, with defaults for missing ones. */
const settingsOf = (testnet: boolean, walletName: string) => {
  const config = wallet.getWalletCfg(testnet, walletName);
  return <Key extends keyof typeof keys.WALLET_INITIAL_VALUE>(key: Key) =>
    config.get<keys.WalletConfig[Key]>(key, keys.WALLET_INITIAL_VALUE[key]);
};

/**
 * Returns whether the wallet's accounts are all discovered. Rejects like `openWalletAttempt`, or with a step's error.
 */
export const startWallet = (selected?: SelectedWallet): Command<boolean> =>
  ofApplication(async (dispatch) => {
    const chosen = selected ?? wallet.getSelectedWallet();
    if (!chosen) throw new Error("No wallet is selected");
    // only the first part is queued, so that the wallet can be closed at any time
    const { opening } = await dispatch(
      changeWallet(async () => {
        dispatch({ type: "SESSION_OPENED" });
        return { opening: dispatch(open(chosen)) };
      }),
    );
    return opening;
  });

const open =
  (selected: SelectedWallet): Command<boolean> =>
  async (dispatch, getState, session) => {
    const { wallet: walletName, gapLimit, disableCoinTypeUpgrades } = selected.value;
    const testnet = isTestNet(getState());
    const setting = settingsOf(testnet, walletName);

    const enableDex = setting(keys.ENABLE_DEX);
    const rpcCreds = enableDex
      ? {
          rpcUser: setting(keys.DEXWALLET_RPCUSERNAME),
          rpcPass: setting(keys.DEXWALLET_RPCPASSWORD),
          rpcListen: setting(keys.DEXWALLET_HOSTPORT),
          rpcCert: fs.joinPaths(wallet.getWalletPath(testnet, walletName), "rpc.cert"),
        }
      : {};
    const mixedAccount = setting(keys.MIXED_ACCOUNT_CFG);
    const isMixing = mixedAccount !== 0;
    const { port, lacksRpc = false } = await session.until(
      wallet.startWallet(walletName, testnet, rpcCreds, gapLimit, disableCoinTypeUpgrades, isMixing),
    );

    void wallet.setPreviousWallet(selected);
    wallet.getWalletCfg(testnet, walletName).set(keys.LAST_ACCESS, Date.now());
    dispatch({ type: "SET_AUTOBUYER_SETTINGS", autobuyerSettings: setting(keys.AUTOBUYER_SETTINGS) });
    dispatch({
      type: "WALLETREADY",
      walletName,
      network: network(getState()),
      hiddenAccounts: setting(keys.HIDDEN_ACCOUNTS),
      port,
      lastCivaraAccessTime: setting(keys.CIVARA_LAST_ACCESS_TIME),
      lastCivaraAccessBlock: setting(keys.CIVARA_LAST_ACCESS_BLOCK),
    });
    dispatch({
      type: "WALLET_SETTINGS",
      currencyDisplay: setting(keys.CURRENCY_DISPLAY),
      gapLimit: setting(keys.GAP_LIMIT),
    });
    dispatch({ type: "SET_REMEMBERED_VSP_HOST", rememberedVspHost: setting(keys.REMEMBERED_VSP_HOST) });
    dispatch({ type: "SET_SHOW_STAKING_WARNING", showStakingWarning: setting(keys.SHOW_STAKING_WARNING) });
    const discoverAccountsComplete = setting(keys.DISCOVER_ACCOUNTS);
    dispatch({
      type: "WALLET_LOADER_SETTINGS",
      discoverAccountsComplete,
      needsPassPhrase: !discoverAccountsComplete,
      enablePrivacy: setting(keys.ENABLE_PRIVACY),
      sendFromUnmixed: setting(keys.SEND_FROM_UNMIXED),
      mixedAccount,
      changeAccount: setting(keys.CHANGE_ACCOUNT_CFG),
      mixedAccountBranch: setting(keys.MIXED_ACC_BRANCH),
      enableDex,
      dexReady: setting(keys.DEX_READY),
      dexAccount: setting(keys.DEX_ACCOUNT),
      rpcCreds,
      lacksRpc,
      needsBallotdProcessManaged: setting(keys.NEEDS_BALLOTD_PROCESS_TICKETS),
      confirmDexSeed: setting(keys.CONFIRM_DEX_SEED),
    });
    dispatch(switchDevices(selected));

    await dispatch(getVersionServiceAttempt());
    await dispatch(openWalletAttempt("", false, selected));
    return discoverAccountsComplete;
  };

/** Enables the support for the hardware device that holds the wallet's keys, and disables it for others. */
const switchDevices =
  ({ value }: SelectedWallet): Step =>
  (dispatch, getState) => {
    const { trezor, ledger } = getState();
    const switching = value.isTrezor ? enableTrezor() : trezor.enabled ? disableTrezor() : undefined;
    if (switching) dispatch(switching).catch((error) => wallet.log("error", `error switching trezor: ${error}`));
    if (value.isLedger) dispatch(enableLedger());
    else if (ledger.enabled) dispatch(disableLedger());
  };

/**
 * Creates a new wallet's directory and starts its daemon there. The database is created later, when there is a seed.
 * Rejects with "Error creating wallet" if the wallet exists; a second call meanwhile returns the first one's result.
 */
export const createWallet = (entry: SelectedWallet): Command<SelectedWallet> =>
  ofApplication((dispatch, getState, application) =>
    application.once("createWallet", async () => {
      const { wallet: walletName, isWatchingOnly, isNew, isTrezor, isLedger } = entry.value;
      const { gapLimit, disableCoinTypeUpgrades } = entry.value;
      dispatch({ type: "CREATE_WALLET_ATTEMPT" });
      try {
        await wallet.createNewWallet(walletName, isTestNet(getState()));
        // stored first: if the application exits here, these settings tell how to complete the wallet
        const config = wallet.getWalletCfg(isTestNet(getState()), walletName);
        config.set(keys.WALLET_CREATED_AS_NEW, Boolean(isNew));
        config.set(keys.IS_WATCH_ONLY, Boolean(isWatchingOnly));
        config.set(keys.TREZOR, Boolean(isTrezor));
        config.set(keys.LEDGER, Boolean(isLedger));
        if (gapLimit && gapLimit > 0) config.set(keys.GAP_LIMIT, gapLimit);
        config.set(keys.DISABLE_COIN_TYPE_UPGRADES, Boolean(disableCoinTypeUpgrades));
        await dispatch(startWallet(entry)).catch((error) => {
          if (!hasReason(error, "NO_WALLET_DATABASE")) throw error;
        });
      } catch (error) {
        if (!(error instanceof WalletClosed)) await dispatch(stopUnfinishedWallet());
        dispatch({ type: "CREATE_WALLET_ERROR", error });
        throw error;
      }
      dispatch({ type: "WALLETCREATED", isWatchingOnly, createNewWallet: isNew, isTrezor, isLedger });
      dispatch(setSelectedWallet(entry));
      return entry;
    }),
  );
