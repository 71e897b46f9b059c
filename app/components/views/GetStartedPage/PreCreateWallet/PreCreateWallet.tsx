/*
 * Chooses the page from the props and from the device state that usePreCreateWallet returns. For a
 * device wallet, a missing device leads to a page for connecting it, and the form replaces that
 * page once the hook returns the device.
 */
import { NoLedgerPage, NoTrezorPage } from "#app/components/shared/NoDevicePage/NoDevicePage.tsx";
import { type PreCreateWalletProps, usePreCreateWallet } from "../hooks/usePreCreateWallet.ts";
import { CreateLedgerWalletForm } from "./CreateLedgerWalletForm/CreateLedgerWalletForm.tsx";
import { CreateTrezorWalletForm } from "./CreateTrezorWalletForm/CreateTrezorWalletForm.tsx";
import { CreateWalletForm } from "./CreateWalletForm/CreateWalletForm.tsx";

/** Asks for a new wallet's name, and starts its creation. A wallet on a device needs the device first. */
export const PreCreateWallet = (props: PreCreateWalletProps) => {
  // Called before the branches, as React requires of hooks, so state kept in the hook outlasts the
  // switch from the connect page to the form.
  const wallet = usePreCreateWallet(props);
  const { trezorDevice, ledgerDevice, connectTrezor, connectLedger, hideCreateWalletForm } = wallet;
  // Tested before isLedger, so it wins if both flags are set.
  if (props.isTrezor) {
    return trezorDevice ? (
      <CreateTrezorWalletForm {...wallet} />
    ) : (
      <NoTrezorPage onConnect={connectTrezor} onBack={hideCreateWalletForm} />
    );
  }
  if (props.isLedger) {
    return ledgerDevice ? (
      <CreateLedgerWalletForm {...wallet} />
    ) : (
      <NoLedgerPage onConnect={connectLedger} onBack={hideCreateWalletForm} />
    );
  }
  return (
    <CreateWalletForm
      {...wallet}
      isCreateNewWallet={props.isCreateNewWallet}
      lacksPublicKey={Boolean(props.unfinishedWallet)}
    />
  );
};
