/** The exchange's passphrase dialogs, each with the button that opens it. */
import { AppPassAndPassphraseModal } from "#app/components/modals/AppPassAndPassphraseModal/AppPassAndPassphraseModal.tsx";
import { SetNewPassphraseModal } from "#app/components/modals/SetNewPassphraseModal/SetNewPassphraseModal.tsx";
import { KeyBlueButton } from "../KeyBlueButton/KeyBlueButton.tsx";
import { mbb } from "./mbb.tsx";

/**
 * No class is added here, so just the caller's `className` counts. The dialog is a default: a
 * caller's `modalComponent` takes its place, unless that is null or undefined.
 */
export const SetNewPassphraseModalButton = mbb(undefined, SetNewPassphraseModal, KeyBlueButton);
export const AppPassAndPassphraseModalButton = mbb(undefined, AppPassAndPassphraseModal, KeyBlueButton);
