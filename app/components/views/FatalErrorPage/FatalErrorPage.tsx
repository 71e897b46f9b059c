import type { ReactNode } from "react";
import { CopyToClipboardButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { PageBody } from "#app/components/layout/index.ts";
import { ExternalLink } from "#app/components/shared/ExternalLink/index.ts";
import { TREZOR_HELP_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";
import { DaemonSuggestion } from "./DaemonSuggestion.tsx";
import styles from "./FatalErrorPage.module.css";
import { useFatalErrorPage } from "./useFatalErrorPage.ts";

const UDEV_RULES = `${TREZOR_HELP_SITE}/udev-rules`;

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
  const { daemonError, walletError, trezorUdevError, isAdvancedDaemon, ...run } = useFatalErrorPage();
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
        {trezorUdevError && (
          <div className={styles.error}>
            <h2>
              <T id="fatal.trezor.udev.title" m="Udev Rules Error" />
            </h2>
            <p>
              <T id="fatal.trezor.udev.details" m="Udev rules were not found at /etc/udev/rules.d/51-trezor.rules" />
            </p>
          </div>
        )}
        <h1 className={styles.title}>
          <T id="fatal.suggestion.title" m="Suggested action to resolve the error" />:
        </h1>
        {daemonError && <DaemonSuggestion daemonError={daemonError} deleteDaemonData={run.deleteDaemonData} />}
        {trezorUdevError && (
          <p className={styles.suggestion}>
            <T
              id="fatal.trezor.suggestion.udev"
              m="Follow the instuctions at {link}."
              values={{ link: <ExternalLink href={UDEV_RULES}>{UDEV_RULES}</ExternalLink> }}
            />
          </p>
        )}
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
