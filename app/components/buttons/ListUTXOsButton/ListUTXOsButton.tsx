/*
 * Pairs a button without a background with the dialog that lists the UTXOs. `ModalButton` holds
 * the open state, so this component needs neither properties nor state.
 */
import { ListUTXOsModal } from "#app/components/modals/ListUTXOsModal/ListUTXOsModal.tsx";
import { T } from "#app/i18n/T.tsx";
import { InvisibleButton } from "../InvisibleButton/InvisibleButton.tsx";
import { ModalButton } from "../ModalButton/ModalButton.tsx";
import styles from "./ListUTXOsButton.module.css";

export const ListUTXOsButton = () => (
  <ModalButton
    className={styles.button}
    buttonLabel={<T id="buttons.listutxos" m="List UTXOs" />}
    buttonComponent={InvisibleButton}
    modalComponent={ListUTXOsModal}
  />
);
