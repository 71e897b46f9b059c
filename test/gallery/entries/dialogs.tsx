/*
 * Draws a gallery page of buttons that open dialogs, a help card and two filter menus, grouped
 * into titled samples inside one Placed. The components get fixed texts and options, and where a
 * submit or slider handler is passed it does nothing, so nothing comes back to this page. The
 * Trezor dialogs take a longer path: small adapters translate show and onCancelModal into what a
 * dialog expects, a table holds them by label, and the last sample turns that table into a row of
 * ModalButtons. The title export and the default component are what the page offers to its
 * importer.
 */
import type { ReactNode } from "react";
import {
  AboutModalButtonInvisible,
  AppPassAndPassphraseModalButton,
  ChangePassphraseButton,
  EyeFilterMenu,
  EyeFilterMenuWithSlider,
  HelpLinkInfoModal,
  InfoDocModalButton,
  InfoModalButton,
  ModalButton,
  PassphraseModalButton,
  QRModalButton,
  RemoveWalletButton,
  SetNewPassphraseModalButton,
  SlateGrayButton,
} from "#app/components/buttons/index.ts";
import { AddAccountModal, InfoConfirmModal } from "#app/components/modals/index.ts";
import { TrezorPassphraseModal } from "#app/components/modals/TrezorModals/TrezorPassphraseModal.tsx";
import { TrezorPinModal } from "#app/components/modals/TrezorModals/TrezorPinModal.tsx";
import { TrezorTogglePassphraseConfirmModal } from "#app/components/modals/TrezorModals/TrezorTogglePassphraseConfirmModal.tsx";
import { TrezorWalletCreationPassphraseModal } from "#app/components/modals/TrezorModals/TrezorWalletCreationPassphraseModal.tsx";
import { TrezorWordModal } from "#app/components/modals/TrezorModals/TrezorWordModal.tsx";
import { TAV } from "#app/constants/quelmont.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import styles from "#test/gallery/gallery.module.css";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * Shared by the handlers passed below and used as the default for a missing onCancelModal, so a
 * dialog can call its callback without a check.
 */
const nothing = () => undefined;

/**
 * The slider menu below is given selected="desc", which has to stay equal to one of these values;
 * renaming a value here means changing it there too.
 */
const orders = [
  { key: "desc", value: "desc", label: "Newest" },
  { key: "asc", value: "asc", label: "Oldest" },
];
/**
 * Uses one word for key, value and label, so "Sent" becomes { key: "Sent", value: "Sent", label:
 * "Sent" }. The words preselected in EyeFilterMenu must therefore match these in spelling and
 * case.
 */
const directions = ["Sent", "Received", "Mixed"].map((label) => ({ key: label, value: label, label }));

/**
 * Describes an adapter that ModalButton can take as its modalComponent. Both props are optional,
 * and the ReactNode result allows the bare false or undefined that "show && ..." yields, which
 * React renders as nothing.
 */
type TrezorDialog = (props: { show?: boolean; onCancelModal?: () => void }) => ReactNode;

/**
 * A key serves as button label and as React key, so it must be unique. Object.entries keeps the
 * insertion order of such names, which makes the order here the order of the buttons. The last
 * entry differs from the others: its dialog has no separate cancel prop, so onCancelModal is
 * handed over as the confirm callback.
 */
const trezorDialogs: Record<string, TrezorDialog> = {
  // The dialog is mounted only while show is truthy. Closing it unmounts the component, so React
  // drops what it kept in local state and the next opening starts afresh.
  PIN: ({ show, onCancelModal = nothing }) =>
    show && <TrezorPinModal deviceLabel="Savings" onSubmitPin={nothing} onCancelModal={onCancelModal} />,
  "Device passphrase": ({ show, onCancelModal = nothing }) =>
    show && <TrezorPassphraseModal deviceLabel="Savings" onSubmitPassPhrase={nothing} onCancelModal={onCancelModal} />,
  "New wallet": ({ show, onCancelModal = nothing }) =>
    show && (
      <TrezorWalletCreationPassphraseModal
        deviceLabel="Savings"
        onSubmitPassPhrase={nothing}
        onCancelModal={onCancelModal}
      />
    ),
  "Recovery word": ({ show, onCancelModal = nothing }) =>
    show && <TrezorWordModal waitingForWord onSubmitWord={nothing} onCancelModal={onCancelModal} />,
  "Next word": ({ show, onCancelModal = nothing }) =>
    show && <TrezorWordModal waitingForWord={false} onSubmitWord={nothing} onCancelModal={onCancelModal} />,
  "Passphrase switched": ({ show, onCancelModal = nothing }) =>
    show && (
      <TrezorTogglePassphraseConfirmModal
        deviceLabel="Savings"
        enablePassphraseProtection
        togglePassphraseConfirmCallback={onCancelModal}
      />
    ),
};

export const title = "Dialogs and menus";

/**
 * The modal-portal element stands after the samples but inside Placed. An id must be unique in a
 * document, so keep a single element of this name on the page. The Trezor buttons come from the
 * table, so a new dialog needs an entry there and no change here.
 */
export default () => (
  <Placed>
    <Sample title="What needs the passphrase" wide>
      <PassphraseModalButton buttonLabel="Send" modalDescription="The wallet signs the transaction." />
      <PassphraseModalButton
        buttonLabel="Add account"
        modalTitle="Create new account"
        modalComponent={AddAccountModal}
        onSubmit={nothing}
      />
      <ChangePassphraseButton buttonLabel="Change passphrase" modalTitle="Change your passphrase" />
      <SetNewPassphraseModalButton buttonLabel="Set exchange passphrase" onSubmit={nothing} />
      <AppPassAndPassphraseModalButton buttonLabel="Connect wallet to exchange" onSubmit={nothing} />
    </Sample>
    <Sample title="What one should be sure of">
      <RemoveWalletButton
        buttonLabel="Remove wallet"
        modalTitle="Remove savings"
        modalContent="This action is permanent. Make sure that you have the wallet's seed."
        danger
      />
    </Sample>
    <Sample title="Information">
      <InfoModalButton
        modalTitle="Mixing"
        modalContent={<p>Mixing goes on while the window is in the background.</p>}
      />
      <InfoDocModalButton document="PassphraseInfo" double draggable />
      <AboutModalButtonInvisible buttonLabel="About" />
      <ModalButton
        buttonComponent={SlateGrayButton}
        modalComponent={InfoConfirmModal}
        buttonLabel="Notes"
        modalTitle="Notes"
        modalContent="What is to be said."
      />
      <QRModalButton buttonLabel="QR codes" modalTitle="Active tickets" modalContent="A code" pagesRemaining="1/3" />
    </Sample>
    <Sample title="A help card" bare>
      <HelpLinkInfoModal icon="docs" title="Passphrase" subtitle="What it protects" document="PassphraseInfo" />
    </Sample>
    <Sample title="Filter menus">
      <EyeFilterMenuWithSlider
        type="sortBy"
        options={orders}
        selected="desc"
        unitDivisor={UNIT_DIVISOR}
        currencyDisplay={TAV}
        onChangeSlider={nothing}
      />
      <EyeFilterMenu options={directions} selected={["Sent", "Received"]} />
    </Sample>
    <Sample title="What a Trezor asks" wide>
      {Object.entries(trezorDialogs).map(([label, modalComponent]) => (
        <ModalButton
          key={label}
          buttonComponent={SlateGrayButton}
          modalComponent={modalComponent}
          buttonLabel={label}
        />
      ))}
    </Sample>
    <div id="modal-portal" className={styles.dialogs} />
  </Placed>
);
