/*
 * Connects the list to the startup state: it reads the wallets and the remove handler, holds the
 * edit switch and passes them to WalletSelectionForm. The form's three creation handlers are
 * folded here into the single onSendCreateWallet.
 */
import { useState } from "react";
import type { TutorialName } from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { WalletSelectionForm } from "./Form/Form.tsx";

export type WalletSelectionProps = {
  submitChosenWallet: (choice: { selectedWallet: SelectedWallet }) => void;
  /**
   * Trezor sends (false, true) and Ledger (false, false, true). Without a device flag, isNew tells
   * a new seed from a restored one.
   */
  onSendCreateWallet: (isNew: boolean, isTrezor?: boolean, isLedger?: boolean) => void;
  onShowOnboardingTutorial: (name: TutorialName) => void;
};

/** The list of wallets, from which one can be opened or removed, and where new ones are added. */
export const WalletSelectionBody = ({ onSendCreateWallet, ...props }: WalletSelectionProps) => {
  const { availableWallets, onRemoveWallet } = useDaemonStartup(["availableWallets"]);
  // Local state, so a newly mounted list starts with cards that open wallets.
  const [editWallets, setEditWallets] = useState(false);
  return (
    <WalletSelectionForm
      {...props}
      availableWallets={availableWallets}
      editWallets={editWallets}
      onToggleEditWallet={() => setEditWallets(!editWallets)}
      onRemoveWallet={onRemoveWallet}
      showCreateWalletForm={(isNew) => onSendCreateWallet(isNew)}
      showCreateTrezorBackedWalletForm={() => onSendCreateWallet(false, true)}
      showCreateLedgerBackedWalletForm={() => onSendCreateWallet(false, false, true)}
    />
  );
};
