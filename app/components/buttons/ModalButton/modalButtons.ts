/** The buttons that open a dialog. Those whose dialog belongs to a single feature are in that feature's own file. */
import { AboutModal } from "#app/components/modals/AboutModal/AboutModal.tsx";
import { CantCloseModals } from "#app/components/modals/CantCloseModals/CantCloseModals.tsx";
import { ChangePassphraseModal } from "#app/components/modals/ChangePassphraseModal/ChangePassphraseModal.tsx";
import { ConfirmModal } from "#app/components/modals/ConfirmModal/ConfirmModal.tsx";
import { DocumentationInfoModal } from "#app/components/modals/DocumentationInfoModal/DocumentationInfoModal.tsx";
import { InfoModal } from "#app/components/modals/InfoModal/InfoModal.tsx";
import { PassphraseModal } from "#app/components/modals/PassphraseModal/PassphraseModal.tsx";
import { QRModal } from "#app/components/modals/QRModal/QRModal.tsx";
import { CvUiButton } from "../CvUiButton/CvUiButton.tsx";
import { DangerButton } from "../DangerButton/DangerButton.tsx";
import { InvisibleButton } from "../InvisibleButton/InvisibleButton.tsx";
import { KeyBlueButton } from "../KeyBlueButton/KeyBlueButton.tsx";
import { mbb } from "./mbb.tsx";
import styles from "./modalButtons.module.css";
import { CivaraLinkButton, DefaultButton, HelpLinkButton, InfoButton } from "./triggers.tsx";

// information
export const HelpLinkInfoModal = mbb(undefined, DocumentationInfoModal, HelpLinkButton);
export const HelpLinkAboutModal = mbb(undefined, AboutModal, HelpLinkButton);
/**
 * `DefaultButton` draws an empty button, so the class given here is what supplies its image. A
 * caller's `className` is joined to it and doesn't replace it.
 */
export const InfoModalButton = mbb(styles.infoModalButton, InfoModal, DefaultButton);
export const InfoDocModalButton = mbb(styles.infoModalButton, DocumentationInfoModal, DefaultButton);
/**
 * Differs from `InfoDocModalButton` in its class alone; dialog and trigger are the same.
 */
export const InfoDocFieldModalButton = mbb(styles.infoFieldModalButton, DocumentationInfoModal, DefaultButton);
/**
 * `InfoButton` draws its own icon, so unlike the ones above, this class isn't needed for the
 * image.
 */
export const CvUiInfoDocModalButton = mbb(styles.button, DocumentationInfoModal, InfoButton);
export const InfoDocFieldModalInvisibleButton = mbb(undefined, DocumentationInfoModal, InvisibleButton);
export const AboutModalButtonInvisible = mbb(undefined, AboutModal, InvisibleButton);
export const QRModalButton = mbb(undefined, QRModal, InvisibleButton);

// actions that need the passphrase
export const PassphraseModalButton = mbb(undefined, PassphraseModal, KeyBlueButton);
export const CvUiPassphraseModalButton = mbb(undefined, PassphraseModal, CvUiButton);
/**
 * Made from the same arguments as `PassphraseModalButton`. Each call of `mbb` still returns a new
 * component, so React remounts the button and loses its state if one takes the place of the other.
 */
export const MixerPassphraseModalSwitch = mbb(undefined, PassphraseModal, KeyBlueButton);
export const ChangePassphraseButton = mbb(undefined, ChangePassphraseModal, CvUiButton);

// actions that need a confirmation
export const RemoveWalletButton = mbb(undefined, ConfirmModal, DangerButton);
/**
 * Nothing here tells it from `RemoveWalletButton`; what gets removed depends on the props that the
 * caller passes.
 */
export const RemoveDaemonButton = mbb(undefined, ConfirmModal, DangerButton);
export const ResetNetworkButton = mbb(undefined, ConfirmModal, KeyBlueButton);
/**
 * The default dialog isn't `ConfirmModal` as in the neighbouring buttons. A caller that wants a
 * confirmation when closing is possible has to pass it as `modalComponent`.
 */
export const CloseWalletModalButton = mbb(undefined, CantCloseModals, InvisibleButton);
export const CloseChannelModalButton = mbb(undefined, ConfirmModal, CvUiButton);
/**
 * `CivaraLinkButton` takes just a click handler and children, so a `className` doesn't change how
 * this trigger looks.
 */
export const InvisibleConfirmCivaraModalButton = mbb(undefined, ConfirmModal, CivaraLinkButton);
