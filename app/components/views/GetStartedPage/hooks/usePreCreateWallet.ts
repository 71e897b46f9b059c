import { useEffect, useRef, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { removeUnfinishedWallet } from "#app/actions/wallet/walletList.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import type { CreateWalletInput } from "#app/stateMachines/CreateWalletMachine.ts";
import { WalletClosed } from "#app/store/index.ts";
import { useDispatch } from "#app/store/react.ts";

export type PreCreateWalletProps = {
  /** Created from a new seed; otherwise from an existing one, or with the keys on a device. */
  isCreateNewWallet?: boolean;
  isTrezor?: boolean;
  isLedger?: boolean;
  /** An interrupted creation without a public key, which the form completes. */
  unfinishedWallet?: SelectedWallet;
  onSendContinue: () => void;
  onSendBack: () => void;
  onSendError: (error?: unknown) => void;
  onShowCreateWallet: (input: CreateWalletInput) => void;
};

/** The name is used for a directory. */
const cleanName = (typed: string) => typed.replace(/[/\\.:;#[\]$%~]/g, "").trimStart();

const useWalletName = (taken: readonly string[], unfinished = "") => {
  const [newWalletName, setNewWalletName] = useState(unfinished);
  const [hasFailedAttemptName, setHasFailedAttemptName] = useState(false);
  const name = newWalletName.trim();
  return {
    name,
    newWalletName,
    hasFailedAttemptName,
    /** Names that are not in the list can still be rejected by the file system when the wallet is created. */
    walletNameError: name !== unfinished && taken.includes(name),
    onChangeCreateWalletName: (typed: string) => {
      setHasFailedAttemptName(true);
      setNewWalletName(cleanName(typed));
    },
    showNameErrors: () => setHasFailedAttemptName(true),
  };
};

const useMasterPubKey = (validate: (key: string) => { isValid: boolean }) => {
  const [walletMasterPubKey, setWalletMasterPubKey] = useState("");
  const [masterPubKeyError, setMasterPubKeyError] = useState(false);
  const [hasFailedAttemptPubKey, setHasFailedAttemptPubKey] = useState(false);
  return {
    walletMasterPubKey,
    masterPubKeyError,
    hasFailedAttemptPubKey,
    onChangeCreateWalletMasterPubKey: (typed: string) => {
      const key = typed.trim();
      if (!key) setHasFailedAttemptPubKey(true);
      setMasterPubKeyError(!validate(key).isValid);
      setWalletMasterPubKey(key);
    },
    showPubKeyErrors: () => setHasFailedAttemptPubKey(true),
  };
};

/** The form for a new wallet, and the start of its creation: the directory and the daemon. The seed follows later. */
export const usePreCreateWallet = ({
  isCreateNewWallet = false,
  isTrezor = false,
  isLedger = false,
  unfinishedWallet,
  onSendContinue,
  onSendBack,
  onSendError,
  onShowCreateWallet,
}: PreCreateWalletProps) => {
  const dispatch = useDispatch();
  const startup = useDaemonStartup(["availableWallets", "isTestNet", "trezorDevice", "ledgerDevice"]);
  const { availableWallets, isTestNet, trezorDevice, ledgerDevice } = startup;
  const { trezorEnable, trezorDisable, ledgerEnable, ledgerDisable } = startup;
  const taken = availableWallets.map(({ value }) => value.wallet);
  const { name, showNameErrors, ...nameField } = useWalletName(taken, unfinishedWallet?.value.wallet);
  const { showPubKeyErrors, ...pubKeyField } = useMasterPubKey(startup.validateMasterPubKey);
  const [isWatchingOnly, setIsWatchingOnly] = useState(Boolean(unfinishedWallet) && !isTrezor && !isLedger);
  const [disableCoinTypeUpgrades, setDisableCoinTypeUpgrades] = useState(false);
  const [gapLimit, setGapLimit] = useState<string | null>(null);
  const [isCreating, setCreating] = useState(false);
  // the wallet whose directory is being created; there is only one at a time
  const creating = useRef<SelectedWallet>(undefined);

  useEffect(() => {
    // if the bridge program can't be started, the form shows that there is no device
    runInBackground(isTrezor ? trezorEnable() : trezorDisable());
    if (isLedger) ledgerEnable();
    else ledgerDisable();
  }, [isTrezor, isLedger, trezorEnable, trezorDisable, ledgerEnable, ledgerDisable]);

  /** Reads the public key for a device's wallet, without which it can't be created. */
  const readMasterPubKey = async () => {
    if (!isTrezor && !isLedger) return isWatchingOnly ? pubKeyField.walletMasterPubKey : "";
    const key = await (isTrezor
      ? startup.trezorGetWalletCreationMasterPubKey()
      : startup.ledgerGetWalletCreationMasterPubKey());
    if (!key) throw new Error("Device not connected");
    return key;
  };

  const isComplete = () => {
    if (!name || nameField.walletNameError) showNameErrors();
    else if (isWatchingOnly && (!pubKeyField.walletMasterPubKey || pubKeyField.masterPubKeyError)) showPubKeyErrors();
    else if (isTrezor && !trezorDevice) startup.trezorAlertNoConnectedDevice();
    else if (isLedger && !ledgerDevice) startup.ledgerAlertNoConnectedDevice();
    else return true;
    return false;
  };

  const removeUnfinished = (entry: SelectedWallet) => dispatch(removeUnfinishedWallet(entry));

  const createWallet = async () => {
    if (creating.current || !isComplete()) return;
    const entry: SelectedWallet = {
      label: name,
      network: isTestNet ? "testnet" : "mainnet",
      finished: false,
      value: {
        wallet: name,
        isWatchingOnly: isWatchingOnly || isTrezor || isLedger,
        isTrezor,
        isLedger,
        isNew: isCreateNewWallet,
        gapLimit: Number(gapLimit) || null,
        disableCoinTypeUpgrades,
      },
    };
    creating.current = entry;
    setCreating(true);
    onSendContinue();
    try {
      const walletMasterPubKey = await readMasterPubKey();
      await startup.onCreateWallet(entry);
      onShowCreateWallet({ isNew: isCreateNewWallet, walletMasterPubKey, isTrezor, isLedger });
    } catch (error) {
      // the command that closed the wallet navigates
      if (error instanceof WalletClosed) return;
      await removeUnfinished(entry);
      onSendError(error);
    } finally {
      creating.current = undefined;
      setCreating(false);
    }
  };

  /** Returns to the list, and removes an unfinished wallet. */
  const hideCreateWalletForm = async () => {
    if (isTrezor) runInBackground(trezorDisable());
    if (isLedger) ledgerDisable();
    const entry = creating.current;
    if (entry) {
      await startup.stopUnfinishedWallet();
      await removeUnfinished(entry);
    }
    onSendBack();
  };

  return {
    ...nameField,
    ...pubKeyField,
    isWatchingOnly,
    toggleWatchOnly: () => setIsWatchingOnly(!isWatchingOnly),
    disableCoinTypeUpgrades,
    toggleDisableCoinTypeUpgrades: () => setDisableCoinTypeUpgrades(!disableCoinTypeUpgrades),
    gapLimit,
    setGapLimit,
    trezorDevice,
    ledgerDevice,
    isCreating,
    createWallet,
    hideCreateWalletForm,
    connectTrezor: () => runInBackground(startup.trezorConnect()),
    connectLedger: () => runInBackground(startup.ledgerConnect()),
  };
};

export type NewWallet = ReturnType<typeof usePreCreateWallet>;
