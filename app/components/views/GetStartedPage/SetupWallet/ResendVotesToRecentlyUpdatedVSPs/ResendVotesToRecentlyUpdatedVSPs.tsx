/*
 * Lists the VSPs that were upgraded and the vote choices to send them again, then asks for the
 * passphrase. Both lists arrive as props that the caller has already computed, so nothing is
 * fetched here. Submitting hands over only the passphrase, as the caller still holds the lists.
 */
import type { ReactNode } from "react";
import type { VoteChoice } from "#app/constants/records.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { VSPTicketsByHost } from "#app/reducers/vsp.ts";
import { PassphraseStep } from "../SetupStep/PassphraseStep.tsx";
import styles from "./ResendVotesToRecentlyUpdatedVSPs.module.css";

type Props = {
  /**
   * Not empty when it comes from the wallet setup, which skips the step otherwise. The host is the
   * key of the list items and must be unique. The number of entries also chooses the wording: 1
   * gives "VSP is", 2 gives "VSPs are".
   */
  vsps: readonly VSPTicketsByHost[];
  /**
   * The choices other than abstaining, at most one for each agenda, because the agenda's id is the
   * key of its list item.
   */
  votes: readonly VoteChoice[];
  /**
   * Runs with the same VSPs and votes that are on the screen, since the caller's callback closes
   * over them.
   */
  onSubmit: (passphrase: string) => unknown;
  cancel: () => void;
  /**
   * Shown between the lists and the buttons, so the user can try again with the lists still in
   * view.
   */
  error?: ReactNode;
};

/** Sends the vote choices again to VSPs whose previous version may not have understood them. */
export const ResendVotesToRecentlyUpdatedVSPs = ({ vsps, votes, onSubmit, cancel, error }: Props) => {
  // True while the votes are being sent. Then the Skip label becomes false, which removes the Skip
  // button altogether, where the other steps only disable it. Continue stays visible but is
  // disabled and shows the progress.
  const { resendBALLOTDVoteChoicesAttempt: isResending } = useDaemonStartup(["resendBALLOTDVoteChoicesAttempt"]);
  return (
    <PassphraseStep
      title={<T id="getstarted.resendVotesToRecentlyUpdatedVSPs.title" m="Resend Votes To Recently Updated VSPs" />}
      description={
        <T
          id="getstarted.resendVotesToRecentlyUpdatedVSPs.description"
          m="The following {count, plural, one {VSP is} other {VSPs are} } upgraded recently and {count, plural, one {it has} other {they have} } > 0 unspent tickets. Since the most recent vote preference update was prior to the upgrading, you need to resend the vote preferences."
          values={{ count: vsps.length }}
        />
      }
      isAboutVSPs
      error={error}
      passphraseTitle={<T id="process.resendVotesToRecentlyUpdatedVSPs.title" m="Passphrase" />}
      continueLabel={<T id="process.resendVotesToRecentlyUpdatedVSPs.button" m="Continue" />}
      onSubmit={onSubmit}
      isBusy={isResending}
      skipLabel={!isResending && <T id="process.resendVotesToRecentlyUpdatedVSPs.button.skip" m="Skip" />}
      cancel={cancel}
    >
      <h3 className={styles.header}>
        <T
          id="getstarted.resendVotesToRecentlyUpdatedVSPs.vspsHeader"
          m="Recently upgraded {count, plural, one {VSP} other {VSPs} }:"
          values={{ count: vsps.length }}
        />
      </h3>
      <ul className={styles.vsps}>
        {vsps.map(({ host, tickets }) => (
          <li key={host}>
            {host}
            <T
              id="getstarted.resendVotesToRecentlyUpdatedVSPs.tickets"
              m=" ({value, plural, one {# unspent ticket} other {# unspent tickets}})"
              values={{ value: tickets.length }}
            />
          </li>
        ))}
      </ul>
      <h3 className={styles.header}>
        <T
          id="getstarted.resendVotesToRecentlyUpdatedVSPs.votesHeader"
          m="{count, plural, one {Vote} other {Votes} } to be resent:"
          values={{ count: votes.length }}
        />
      </h3>
      <ul className={styles.preference}>
        {votes.map(({ agendaId, choiceId }) => (
          <li key={agendaId}>
            <span className={styles.agenda}>{agendaId}:</span>
            <span className={styles.choice}>{choiceId}</span>
          </li>
        ))}
      </ul>
    </PassphraseStep>
  );
};
