import { useIntl } from "react-intl";
import { SeedCopyConfirmModalContent } from "./SeedCopyConfirmModalContent.tsx";
import { useSeedCopyConfirmModal } from "./useSeedCopyConfirmModal.ts";

type Props = { show?: boolean; onSubmit: () => void; onCancelModal: () => void };

/** Stands before a seed goes to the clipboard, where every program can read it. It only decides; its owner copies. */
export const SeedCopyConfirmModal = ({ show, onSubmit, onCancelModal }: Props) => {
  const { formatMessage } = useIntl();
  return (
    <SeedCopyConfirmModalContent show={show} {...useSeedCopyConfirmModal(onSubmit, onCancelModal, formatMessage)} />
  );
};
