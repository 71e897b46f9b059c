/*
 * Shows the privacy form and two dialogs, each of which is opened by a button. The small wrapper
 * components hold the state that the dialogs leave to their parent, and their submit handlers
 * start no real work. The exported title and default component are what the gallery picks up from
 * each entry.
 */
import { useState } from "react";
import { KeyBlueButton, MixerSettingsIconButton, PassphraseModalButton } from "#app/components/buttons/index.ts";
import { AddMixerAccountsModal, SendFromUnmixedAccountModal } from "#app/components/modals/index.ts";
import { PrivacyForm } from "#app/components/shared/index.ts";
import styles from "#test/gallery/gallery.module.css";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";

const MixerAccounts = () => {
  const [mixedAccountName, setMixedAccountName] = useState("");
  const [changeAccountName, setChangeAccountName] = useState("");
  // Both names have to be filled in before the parent counts as valid: "mixed" with "" gives
  // false. They live here rather than in the dialog because this check needs them, so the values
  // and their setters are passed on together.
  return (
    <PassphraseModalButton
      modalComponent={AddMixerAccountsModal}
      modalTitle="Create Needed Accounts"
      buttonLabel="Create accounts"
      parentIsValid={Boolean(mixedAccountName && changeAccountName)}
      onSubmit={() => undefined}
      {...{ mixedAccountName, changeAccountName, setMixedAccountName, setChangeAccountName }}
    />
  );
};

const UnmixedSpending = () => {
  const [isShown, setShown] = useState(false);
  // Submitting and cancelling end alike, since nothing is sent from here.
  const hide = () => setShown(false);
  return (
    <>
      <KeyBlueButton onClick={() => setShown(true)}>Allow unmixed spending</KeyBlueButton>
      <SendFromUnmixedAccountModal show={isShown} onSubmit={hide} onCancelModal={hide} />
    </>
  );
};

export const title = "Privacy";

/**
 * The gallery puts its entries on one page, so the id of the portal element below must occur only
 * once there.
 */
export default () => (
  <Placed state={{ walletLoader: { mixedAccountBranch: 0 } }}>
    <Sample title="PrivacyForm" wide>
      <PrivacyForm />
    </Sample>
    <Sample title="Dialogs" wide>
      <MixerSettingsIconButton />
      <MixerAccounts />
      <UnmixedSpending />
    </Sample>
    <div id="modal-portal" className={styles.dialogs} />
  </Placed>
);
