/*
 * Draws the decoded script of a vote: the verdict on the last block, the version, the bits and one
 * line for each agenda. Each choice is compared with what the wallet has set now, because the
 * setting can change after the vote was cast. Descriptions come from the list of agendas, looked
 * up by name.
 */
import { Fragment } from "react";
import { Icon, Tooltip } from "#app/du-do/index.ts";
import type { DecodedVoteScript } from "#app/helpers/tickets.ts";
import { T } from "#app/i18n/T.tsx";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { DetailRow } from "./DetailRow.tsx";
import styles from "./TransactionContent.module.css";
import type { TransactionContentProps } from "./TransactionContent.tsx";

type Props = Pick<TransactionContentProps, "agendas" | "getAgendaSelectedChoice"> & {
  transaction: NormalizedStakeTransaction;
};

/** The choices in a vote. Nothing is shown for a vote version that is newer than this application. */
export const VoteRows = ({ transaction, agendas, getAgendaSelectedChoice }: Props) => {
  // Both null and undefined mean that there is no decoded script, and the check has to come before
  // the fields are taken out of it.
  const script = transaction.voteScript as DecodedVoteScript | null | undefined;
  if (!script) return null;
  // The verdict on the last block is only tested for being truthy, so a 1 shows as true and a 0 as
  // false.
  const { voteChoices, version, bits, isLastBlockValid } = script;
  return (
    <>
      <DetailRow label={<T id="txDetails.lastBlockValid" m="Last Block Valid" />}>
        {isLastBlockValid ? <T id="txDetails.true" m="true" /> : <T id="txDetails.false" m="false" />}
      </DetailRow>
      <DetailRow label={<T id="txDetails.version" m="Vote Version" />}>{version}</DetailRow>
      <DetailRow label={<T id="txDetails.bits" m="Vote Bits" />}>{bits}</DetailRow>
      <DetailRow label={<T id="txDetails.agendaChoices" m="Agenda Choices" />} valueClassName={styles.agendaGrid}>
        {Object.entries(voteChoices).map(([id, choice]) => {
          // No current choice means no alert. If the vote said "yes" and the wallet now has "no",
          // the alert names "no". An agenda that is not in the list still shows its id, but its
          // tooltip gets no content.
          const setVoteChoice = getAgendaSelectedChoice(id);
          return (
            <Fragment key={id}>
              <Tooltip content={agendas.find(({ name }) => name === id)?.description}>
                <span className={styles.issueId}>{id}</span>
              </Tooltip>
              <span className={`${styles.voteChoice} ${styles[choice]}`}>{choice}</span>
              <span className={styles.agendaAlert}>
                {setVoteChoice && setVoteChoice !== choice && (
                  <>
                    <span className={styles.alertIcon}>
                      <Icon type="alert" width={14} />
                    </span>
                    <T
                      id="txDetails.agendaAlert"
                      m="This doesn't align with what the wallet currently has set ({setVoteChoice})"
                      values={{ setVoteChoice }}
                    />
                  </>
                )}
              </span>
            </Fragment>
          );
        })}
      </DetailRow>
    </>
  );
};
