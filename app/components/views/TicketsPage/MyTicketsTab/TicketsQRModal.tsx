import { chunk } from "es-toolkit";
import { useMemo, useState } from "react";
import { wallet } from "#app/bridge.ts";
import { QRModal } from "#app/components/modals/index.ts";
import { IMMATURE, LIVE, UNMINED } from "#app/constants/quelmont.ts";
import { Paginator } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import styles from "./Page.module.css";

const ACTIVE: readonly string[] = [UNMINED, IMMATURE, LIVE];

/** More would make a code that few cameras can read. */
const HASHES_PER_CODE = 10;

/** The contents of the QR codes: the hashes of all tickets that can still vote, as JSON lists. */
export const activeTicketLists = (tickets: readonly NormalizedStakeTransaction[]): string[] =>
  chunk(
    tickets.filter(({ status }) => ACTIVE.includes(status)).map(({ txHash }) => txHash),
    HASHES_PER_CODE,
  ).map((hashes) => JSON.stringify(hashes));

const QRCode = ({ text }: { text: string }) => {
  const svg = useMemo(() => wallet.genQRCodeSVG(text), [text]);
  return <img className={styles.qrCode} src={`data:image/svg+xml,${encodeURIComponent(svg)}`} alt={text} />;
};

type Props = { show?: boolean; tickets: readonly NormalizedStakeTransaction[]; onCancelModal?: () => void };

const OpenTicketsQRModal = ({ tickets, onCancelModal }: Props) => {
  const lists = useMemo(() => activeTicketLists(tickets), [tickets]);
  const [chosen, setChosen] = useState(0);
  // the number of pages may shrink, because tickets can vote while the dialog is open
  const page = Math.min(chosen, lists.length - 1);
  const text = lists[page];
  return (
    <QRModal
      show
      onCancelModal={onCancelModal}
      modalTitle={<T id="tickets.qr.button" m="Active Tickets QR Code" />}
      modalContent={
        text ? <QRCode text={text} /> : <T id="tickets.qr.notickets" m="No active tickets in the current view." />
      }
      pagesRemaining={lists.length > 1 && `${page + 1}/${lists.length}`}
      pages={
        lists.length > 1 && (
          <Paginator
            className={styles.qrsPaginator}
            pageCount={lists.length}
            onPageChange={({ selected }) => setChosen(selected)}
          />
        )
      }
    />
  );
};

/** Shows the active tickets of a list as QR codes, one at a time, for another device's camera. */
export const TicketsQRModal = ({ show, ...props }: Props) => (show ? <OpenTicketsQRModal {...props} /> : null);
