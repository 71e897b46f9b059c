/*
 * Shows the receiving address as text and as a QR code. The address and the optional amount become
 * one payment request, which the wallet bridge turns into an SVG image. The parent owns the open
 * state and is told to close through `setModal`.
 */
import { useMemo } from "react";
import { wallet } from "#app/bridge.ts";
import { SlateGrayButton } from "#app/components/buttons/index.ts";
import { Modal, ModalTitle } from "#app/components/modals/Modal/Modal.tsx";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { TextHighlighted } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./QRCodeModal.module.css";

/** The amount is always in coins, because that is what a payer's wallet expects. */
const paymentRequest = (address: string, atoms: number | null): string => {
  // Null and zero both mean that no amount is requested; the code then holds the address alone.
  const isAmount = atoms !== null && atoms > 0;
  // `toFixed` avoids exponents such as 1e-7 and always leaves decimals, so only zeros after the
  // point are cut: "1.50000000" becomes "1.5" and "100.00000000" becomes "100".
  return `tavrel:${address}${isAmount ? `?amount=${(atoms / UNIT_DIVISOR).toFixed(8).replace(/\.?0+$/, "")}` : ""}`;
};

/** `amount` is in atoms. */
const QRCode = ({ addr, amount }: { addr: string; amount: number | null }) => {
  const request = paymentRequest(addr, amount);
  // Drawn again only when the request text changes, not each time the modal renders.
  const svg = useMemo(() => wallet.genQRCodeSVG(request), [request]);
  // The SVG is encoded because characters such as "#" would end the data URL early.
  return (
    <div className={styles.qrCode}>
      <img src={`data:image/svg+xml,${encodeURIComponent(svg)}`} alt={request} />
    </div>
  );
};

type Props = { nextAddress: string; amount: number | null; setModal: (isOpen: boolean) => void };

/** The address and the requested amount as a QR code. */
export const QRCodeModal = ({ nextAddress, amount, setModal }: Props) => (
  <Modal className={styles.root}>
    <div className={styles.modal}>
      <div className={styles.modalMain}>
        <div className={styles.tavrelLogo} />
        <ModalTitle className={styles.modalLabel}>
          <T id="receive.modalLabel" m="This is My Tavrel (TAV) Address" />
        </ModalTitle>
        <TextHighlighted truncate={false} className={styles.modalAddress}>
          {nextAddress}
        </TextHighlighted>
        <div>
          <QRCode addr={nextAddress} amount={amount} />
        </div>
      </div>
      <div>
        <SlateGrayButton className={styles.modalClose} onClick={() => setModal(false)}>
          <T id="receive.modalClose" m="Close" />
        </SlateGrayButton>
      </div>
    </div>
  </Modal>
);
