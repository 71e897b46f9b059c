/*
 * Chooses advice for a full node's error by testing its text against known reasons, one after the
 * other. The first match returns, so the order of the tests matters, and an unknown error ends at
 * a pointer to the support channel. Only the advice for corrupted data offers a command, which the
 * parent supplies.
 */
import { wallet } from "#app/bridge.ts";
import { RemoveDaemonButton } from "#app/components/buttons/index.ts";
import { ExternalLink } from "#app/components/shared/ExternalLink/index.ts";
import { MAIN_SITE } from "#app/constants/endpoints.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./FatalErrorPage.module.css";

/**
 * Serves as both the target and the visible text of the link in the last advice.
 */
const COMMUNITY = `${MAIN_SITE}/community`;

/**
 * deleteDaemonData runs only from the dialog of the removal button, after the user has confirmed.
 */
type Props = { daemonError: string; deleteDaemonData: () => void };

/** Advice for an error of the full node. */
export const DaemonSuggestion = ({ daemonError, deleteDaemonData }: Props) => {
  // Tested first, because an error may fit several reasons. "corrupted: resource temporarily
  // unavailable" gets this advice, and so no button that deletes the chain data.
  if (hasReason(daemonError, "NODE_RUNS_ALREADY")) {
    return (
      <p className={styles.suggestion}>
        <T
          id="fatal.suggestion.resources"
          m="This error typically means you have another instance of daemon running.  You should check your taskmanager or profiler to shutdown any still running daemon and then try again."
        />
      </p>
    );
  }
  // Shows the directory as well, since the user has to find and edit the configuration file by
  // hand.
  if (hasReason(daemonError, "OTHER_NETWORK")) {
    return (
      <p className={styles.suggestion}>
        <T
          id="fatal.suggestion.diffConnection"
          m="This error typically means you have the testnet flag in your vava.conf file. You should check your vava.conf file and remove the testnet=1."
        />
        <br />
        config files path:{wallet.getAppDataDirectory()}
      </p>
    );
  }
  // The one branch with a destructive command. Widening what counts as CHAIN_CORRUPTED would offer
  // deletion of the blockchain data for more errors.
  if (hasReason(daemonError, "CHAIN_CORRUPTED")) {
    return (
      <div>
        <p className={styles.suggestion}>
          <T
            id="fatal.suggestion.corrupted"
            m="This error means your blockchain data has somehow become corrupted.  Typically, this is caused by a sector on the HDD/SDD that went bad and its built-in SMART didn't repair it, or the more likely case, there was a memory issue which corrupted the data.  To resolve, you must delete your blockchain data and re-download.  Press the button below to complete the process. When you restart Quelmont, it will automatically begin your blockchain download. Please come to our support channel on slack/matrix/discord to get advice about running disk utilities. "
          />
        </p>
        <RemoveDaemonButton
          danger
          buttonLabel={<T id="fatal.button.delete" m="Delete and Shutdown" />}
          modalTitle={<T id="fatal.removeConfirmModal.title" m="Remove daemon data" />}
          modalContent={
            <T
              id="fatal.removeConfirmModal.content"
              m="Warning this action is permanent! Please make sure you want to remove your blockchain data before proceeding. Quelmont will automatically shutdown after deleting the folder. Please manually restart it afterwards."
            />
          }
          onSubmit={deleteDaemonData}
        />
      </div>
    );
  }
  // Reached by errors without a known reason, such as "exit code 1".
  return (
    <p className={styles.suggestion}>
      <T
        id="fatal.suggestion.fallthrough"
        m="Please note the error above and go to the support channel on matrix or some other preferred chat channel for help resolving the issue. {link}"
        values={{ link: <ExternalLink href={COMMUNITY}>{COMMUNITY}</ExternalLink> }}
      />
    </p>
  );
};
