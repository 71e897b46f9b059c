/** The buttons that buy tickets, each with its passphrase dialog. */
import { PassphraseModal } from "#app/components/modals/PassphraseModal/PassphraseModal.tsx";
import { AutoBuyerSwitch } from "../AutoBuyerSwitch/AutoBuyerSwitch.tsx";
import { CvUiButton } from "../CvUiButton/CvUiButton.tsx";
import { mbb } from "./mbb.tsx";

export const TicketPurchaseModalButton = mbb(undefined, PassphraseModal, CvUiButton);
export const AutoBuyerPassphraseModalSwitch = mbb(undefined, PassphraseModal, AutoBuyerSwitch);
