/*
 * Shows what a VSP answered about a ticket, or a button to request it. The button asks for the
 * passphrase and hands it to the callback, whose result is ignored: the answer comes back later
 * through the status prop, and the rows then take the button's place.
 */
import type { ReactNode } from "react";
import { PassphraseModalButton } from "#app/components/buttons/index.ts";
import type { VSPTicketStatus } from "#app/helpers/serviceAnswers.ts";
import { T } from "#app/i18n/T.tsx";
import { DetailRow, DetailsLink } from "./DetailRow.tsx";
import styles from "./TransactionContent.module.css";

export type VSPStatusProps = {
  /** The VSP's last answer. */
  VSPTicketStatus?: VSPTicketStatus;
  getVSPTicketStatus: (passphrase: string) => unknown;
  /**
   * Disables the button and marks it as loading, so a second request can't be started from here
   * during the first.
   */
  isAskingVSP: boolean;
};

/** A ticket's status at its VSP. The request has to be signed by the ticket's owner. */
export const VSPStatus = ({
  txHash,
  VSPTicketStatus: status,
  getVSPTicketStatus,
  isAskingVSP,
}: VSPStatusProps & { txHash: string }) => {
  // Any answer replaces the button, so a status that is already present can't be requested again
  // from this component.
  if (!status) {
    return (
      <DetailRow>
        <PassphraseModalButton
          modalTitle={<T id="txDetails.signMessageModal" m="Fetch VSP Ticket Status" />}
          buttonLabel={<T id="txDetails.signMessageBtn" m="Fetch VSP Ticket Status" />}
          disabled={isAskingVSP}
          loading={isAskingVSP}
          onSubmit={(passphrase) => getVSPTicketStatus(passphrase ?? "")}
        />
      </DetailRow>
    );
  }
  // The row for the fee's hash stays in place without a hash, but then has no link.
  const { feetxhash, feetxstatus, treasurypolicy, tspendpolicy } = status;
  return (
    <>
      <DetailRow label={<T id="txDetails.feeTxHashLabel" m="Fee tx hash" />}>
        {feetxhash && <DetailsLink from={txHash} to={feetxhash} />}
      </DetailRow>
      <DetailRow label={<T id="txDetails.feeTxStatusLabel" m="Fee tx status" />}>{feetxstatus}</DetailRow>
      <Policies
        label={<T id="txDetails.treasuryPolicy" m="Treasury Policy" />}
        className={styles.treasurypolicy}
        policies={treasurypolicy}
      />
      <Policies
        label={<T id="txDetails.tspendPolicy" m="TSpend Policy" />}
        className={styles.tspendpolicy}
        policies={tspendpolicy}
      />
    </>
  );
};

type PoliciesProps = { label: ReactNode; className?: string; policies?: Record<string, string> };

/** The VSP's answer may contain no vote choices, or not for every agenda. */
const Policies = ({ label, className, policies }: PoliciesProps) => {
  // A missing record and an empty one both lead to no row at all. An empty choice counts as
  // abstaining: { spend: "", other: "no" } gives "spend abstain" and "other no".
  const entries = Object.entries(policies ?? {});
  if (entries.length === 0) return null;
  return (
    <DetailRow label={label} valueClassName={className}>
      {entries.map(([key, policy]) => (
        <div key={key}>
          <span>{key}</span> <span>{policy || "abstain"}</span>
        </div>
      ))}
    </DetailRow>
  );
};
