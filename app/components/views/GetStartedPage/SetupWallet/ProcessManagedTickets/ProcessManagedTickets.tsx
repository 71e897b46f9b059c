/*
 * Asks for the passphrase with which the wallet's managed tickets are processed, or lets the user
 * skip that. The work itself is in the callbacks; this component supplies the texts and connects
 * the running state to the shared passphrase step.
 */
import type { ReactNode } from "react";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { PassphraseStep } from "../SetupStep/PassphraseStep.tsx";

/**
 * The error is that of the last attempt. The caller clears it when a new attempt starts.
 */
type Props = { onSubmit: (passphrase: string) => unknown; cancel: () => void; error?: ReactNode };

/** Registers the wallet's tickets with their VSPs, and pays missing fees. */
export const ProcessManagedTickets = ({ onSubmit, cancel, error }: Props) => {
  // Read from the store and not from local state; while it is true, both Continue and Skip are
  // disabled.
  const { isProcessingManaged } = useDaemonStartup(["isProcessingManaged"]);
  return (
    <PassphraseStep
      title={<T id="getstarted.processManagedTickets.title" m="Process Managed Tickets" />}
      description={
        <T
          id="getstarted.processManagedTickets.description"
          m="Your wallet appears to have live tickets. Processing managed tickets confirms with the VSPs that all of your submitted tickets are currently known and paid for by the VSPs. If you've already confirmed your tickets then you may skip this step."
        />
      }
      isAboutVSPs
      error={error}
      passphraseTitle={<T id="process.mangedTickets.title" m="Passphrase" />}
      continueLabel={<T id="process.mangedTickets.button" m="Continue" />}
      onSubmit={onSubmit}
      isBusy={isProcessingManaged}
      skipLabel={<T id="process.mangedTickets.button.skip" m="Skip" />}
      cancel={cancel}
    />
  );
};
