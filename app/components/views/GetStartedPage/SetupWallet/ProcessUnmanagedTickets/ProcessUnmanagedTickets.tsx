/*
 * Asks for a VSP and the passphrase to process tickets that have no fee status yet. The chosen VSP
 * is local state, while the progress and the list of VSPs come from the store. Both inputs reach
 * the caller together in one submit.
 */
import { type ReactNode, useState } from "react";
import { VSPSelect } from "#app/components/inputs/index.ts";
import type { SelectedVSP } from "#app/constants/config.ts";
import { useDaemonStartup, useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { PassphraseStep } from "../SetupStep/PassphraseStep.tsx";
import styles from "./ProcessUnmanagedTickets.module.css";

/**
 * The caller gets the VSP as an argument because the choice is kept only in this component, and is
 * lost when the step goes away.
 */
type Props = { onSubmit: (passphrase: string, vsp: SelectedVSP) => unknown; cancel: () => void; error?: ReactNode };

/** Finds a VSP for tickets without one, which would not vote while the wallet is closed. */
export const ProcessUnmanagedTickets = ({ onSubmit, cancel, error }: Props) => {
  const { isProcessingUnmanaged, availableVSPs } = useDaemonStartup(["isProcessingUnmanaged", "availableVSPs"]);
  // If the listing is disabled, the options are empty even when the store still has a list.
  const { isVSPListingEnabled } = useSettings();
  // Undefined until the user chooses. Until then Continue is disabled, and the check in onSubmit
  // also narrows the type for the callback.
  const [vsp, setVSP] = useState<SelectedVSP>();
  return (
    <PassphraseStep
      title={<T id="getstarted.processUnmangedTickets.title" m="Process Unmanaged Tickets" />}
      description={
        <T
          id="getstarted.processUnmangedTickets.description"
          m="Looks like you have vsp ticket with unprocessed fee. If they are picked to vote and they are not linked with a vsp, they may miss, if you are not properly dealing with solo vote."
        />
      }
      isAboutVSPs
      error={error}
      passphraseTitle={<T id="process.unmangedTickets.title" m="Passphrase" />}
      continueLabel={<T id="process.unmangedTickets.button" m="Continue" />}
      onSubmit={(passphrase) => vsp && onSubmit(passphrase, vsp)}
      isIncomplete={!vsp}
      isBusy={isProcessingUnmanaged}
      skipLabel={<T id="process.unmanagedTickets.button.skip" m="Skip" />}
      cancel={cancel}
    >
      {/* without the public list, the user can still enter a VSP */}
      <VSPSelect
        options={(isVSPListingEnabled && availableVSPs) || []}
        onChange={setVSP}
        className={styles.chooser}
        isDisabled={isProcessingUnmanaged}
      />
    </PassphraseStep>
  );
};
