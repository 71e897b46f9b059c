/*
 * Starts listening for confirmation requests when mounted, and shows an empty modal while the
 * store marks one as visible.
 */
import { listenForConfirmationDialogRequests } from "#app/actions/application/pageFrame.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import { confirmationDialogModalVisible } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { Modal } from "../Modal/Modal.tsx";
import styles from "./ConfirmationDialogModal.module.css";

/** Makes the page inert while the confirmation view is shown over it. */
export const ConfirmationDialogModal = () => {
  const dispatch = useDispatch();
  // Mounting is what starts the listening, so this component has to be rendered even while no
  // confirmation is shown.
  useMountEffect(() => dispatch(listenForConfirmationDialogRequests()));
  const isVisible = useSelector(confirmationDialogModalVisible);
  return <Modal show={isVisible} className={styles.empty} ariaLabel="Confirmation" />;
};
