/*
 * Stacks a channel card, a details table and an optional button, all built by the caller, in the
 * shared Lightning box. Without closeButton its container is left out too, so no empty row
 * remains.
 */
import type { ReactNode } from "react";
import { T } from "#app/i18n/T.tsx";
import { LNModal } from "../LNModal/LNModal.tsx";
import styles from "./LNChannelModal.module.css";

type Props = {
  show?: boolean;
  onCancelModal?: () => void;
  channelCard: ReactNode;
  detailsTable: ReactNode;
  closeButton?: ReactNode;
};

/** Details of a channel. */
export const LNChannelModal = ({ show, onCancelModal, channelCard, detailsTable, closeButton }: Props) => (
  <LNModal show={show} onCancelModal={onCancelModal} title={<T id="ln.channelModal.title" m="Channel Created" />}>
    {channelCard}
    {detailsTable}
    {closeButton && <div className={styles.buttonContainer}>{closeButton}</div>}
  </LNModal>
);
