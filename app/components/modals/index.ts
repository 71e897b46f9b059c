/** Every dialog of the application. A dialog of one feature lies in that feature's folder here, and adds its own line. */
export { PassphraseModal, type PassphraseModalProps } from "./PassphraseModal/PassphraseModal.tsx";
