/** What buys tickets, each with the dialog that asks for the passphrase. */
import { PassphraseModal } from "#app/components/modals/PassphraseModal/PassphraseModal.tsx";
import { AutoBuyerSwitch } from "../AutoBuyerSwitch/AutoBuyerSwitch.tsx";
import { CvUiButton } from "../CvUiButton/CvUiButton.tsx";
import { mbb } from "./mbb.tsx";

export const TicketPurchaseModalButton = mbb(undefined, PassphraseModal, CvUiButton);
export const AutoBuyerPassphraseModalSwitch = mbb(undefined, PassphraseModal, AutoBuyerSwitch);
