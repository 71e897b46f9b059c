/*
 * Shows the errors of the node and the wallet in full, each with a copy button, followed by advice
 * and the ways out. useFatalErrorPage supplies the error texts and the commands. Either error may
 * be absent, and its box is then left out; advice is given for the node's error only.
 */
import type { ReactNode } from "react";
import { CopyToClipboardButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { PageBody } from "#app/components/layout/index.ts";
import { T } from "#app/i18n/T.tsx";
import { DaemonSuggestion } from "./DaemonSuggestion.tsx";
import styles from "./FatalErrorPage.module.css";
import { useFatalErrorPage } from "./useFatalErrorPage.ts";

/**
 * The heading's id names the text area for screen readers through aria-labelledby. Both boxes can
 * be on the page together, so each needs an id of its own. The text area is read-only but still
 * lets the user select part of a long error.
 */
const ErrorText = ({ id, title, error }: { id: string; title: ReactNode; error: string }) => (
  <div className={styles.error}>
    <div className={styles.errorTitle}>
      <h2 id={id}>{title}</h2>
      <CopyToClipboardButton textToCopy={error} />
    </div>
    <textarea rows={10} value={error} readOnly aria-labelledby={id} />
  </div>
);

/** Shows what could not be started or stopped, with advice. */
export const FatalErrorPage = () => {
  // The rest pattern gathers the three commands in run. The way back to the connection form is
  // drawn only for an advanced daemon.
  const { daemonError, walletError, isAdvancedDaemon, ...run } = useFatalErrorPage();
  return (
    <PageBody className={styles.page}>
      <div className={styles.errorPage}>
        <h1 className={styles.title}>
          <T id="fatal.header.title" m="Fatal error" />:
        </h1>
        {daemonError && (
          <ErrorText id="daemon-error" title={<T id="fatal.daemon.title" m="Daemon Error" />} error={daemonError} />
        )}
        {walletError && (
          <ErrorText id="wallet-error" title={<T id="fatal.wallet.title" m="Wallet Error" />} error={walletError} />
        )}
        <h1 className={styles.title}>
          <T id="fatal.suggestion.title" m="Suggested action to resolve the error" />:
        </h1>
        {daemonError && <DaemonSuggestion daemonError={daemonError} deleteDaemonData={run.deleteDaemonData} />}
        <div className={styles.toolbar}>
          {isAdvancedDaemon && (
            <KeyBlueButton onClick={run.backToCredentials}>
              <T id="fatal.retry.connection.button" m="Return to Daemon Connection" />
            </KeyBlueButton>
          )}
          <KeyBlueButton onClick={run.shutdownApp}>
            <T id="fatal.button" m="Close Quelmont" />
          </KeyBlueButton>
        </div>
      </div>
    </PageBody>
  );
};
