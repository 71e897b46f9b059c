/** All dialogs of the application. A feature's dialogs are in their own folders here; add one line for each. */
export { AboutModal } from "./AboutModal/AboutModal.tsx";
export { AddAccountModal, type AddAccountModalProps } from "./AddAccountModal/AddAccountModal.tsx";
export {
  AddMixerAccountsModal,
  type AddMixerAccountsModalProps,
} from "./AddMixerAccountsModal/AddMixerAccountsModal.tsx";
export {
  AppPassAndPassphraseModal,
  type AppPassAndPassphraseModalProps,
} from "./AppPassAndPassphraseModal/AppPassAndPassphraseModal.tsx";
export {
  type AutoBuyerEntries,
  AutoBuyerSettingsModal,
  type AutoBuyerSettingsModalProps,
} from "./AutoBuyerSettingsModal/AutoBuyerSettingsModal.tsx";
export { AutoWalletLaunchingModal } from "./AutoWalletLaunchingModal/AutoWalletLaunchingModal.tsx";
export { CantCloseModals } from "./CantCloseModals/CantCloseModals.tsx";
export {
  ChangePassphraseModal,
  type ChangePassphraseModalProps,
  type PassphraseChange,
} from "./ChangePassphraseModal/ChangePassphraseModal.tsx";
export { ConfirmationDialogModal } from "./ConfirmationDialogModal/ConfirmationDialogModal.tsx";
export { ConfirmModal, type ConfirmModalProps } from "./ConfirmModal/ConfirmModal.tsx";
export { DiscoverUsageModal } from "./DiscoverUsageModal/DiscoverUsageModal.tsx";
export {
  DocumentationInfoModal,
  type DocumentationInfoModalProps,
} from "./DocumentationInfoModal/DocumentationInfoModal.tsx";
export { InfoConfirmModal } from "./InfoConfirmModal/InfoConfirmModal.tsx";
export { InfoModal, type InfoModalProps } from "./InfoModal/InfoModal.tsx";
export { ListUTXOsModal } from "./ListUTXOsModal/ListUTXOsModal.tsx";
export { LNChannelModal } from "./LNChannelModal/LNChannelModal.tsx";
export { LNInvoiceModal } from "./LNInvoiceModal/LNInvoiceModal.tsx";
export { LNPaymentModal } from "./LNPaymentModal/LNPaymentModal.tsx";
export { MixerSettingsModal } from "./MixerSettingsModal/MixerSettingsModal.tsx";
export { PassphraseModal, type PassphraseModalProps } from "./PassphraseModal/PassphraseModal.tsx";
export { QRModal, type QRModalProps } from "./QRModal/QRModal.tsx";
export { SearchForNodesModal } from "./SearchForNodesModal/SearchForNodesModal.tsx";
export { SeedCopyConfirmModal } from "./SeedCopyConfirmModal/SeedCopyConfirmModal.tsx";
export { SendFromUnmixedAccountModal } from "./SendFromUnmixedAccountModal/SendFromUnmixedAccountModal.tsx";
export {
  SetNewPassphraseModal,
  type SetNewPassphraseModalProps,
} from "./SetNewPassphraseModal/SetNewPassphraseModal.tsx";
export { SyncVSPFailedTickets, type SyncVSPFailedTicketsProps } from "./SyncVSPFailedTickets/SyncVSPFailedTickets.tsx";
