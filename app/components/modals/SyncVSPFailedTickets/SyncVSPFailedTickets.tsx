/*
 * Collects the account, the VSP and the passphrase needed to pay failed VSP fees again. The
 * account and the VSP are owned by the parent: each select shows the given value and reports a
 * change through its setter. The passphrase is left to `PassphraseModal`, which wraps the two
 * selects as its children.
 */
import { useId } from "react";
import { AccountsSelect, VSPSelect } from "#app/components/inputs/index.ts";
import type { SelectedVSP } from "#app/constants/config.ts";
import { T } from "#app/i18n/T.tsx";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { PassphraseModal, type PassphraseModalProps } from "../PassphraseModal/PassphraseModal.tsx";
import styles from "./SyncVSPFailedTickets.module.css";

/**
 * The submit and cancel types are borrowed from `PassphraseModal`, since both handlers are passed
 * to it unchanged.
 */
export type SyncVSPFailedTicketsProps = Pick<PassphraseModalProps, "modalTitle" | "onSubmit" | "onCancelModal"> & {
  show?: boolean;
  account: AccountOption | undefined;
  setAccount: (account: AccountOption) => void;
  /** The chosen VSP. */
  value: SelectedVSP | undefined;
  setVSP: (vsp: SelectedVSP | undefined) => void;
  options: readonly AvailableVSP[];
};

/** Pays failed VSP fees again: asks for the VSP, the account and the passphrase. */
export const SyncVSPFailedTickets = ({
  show,
  modalTitle,
  onSubmit,
  onCancelModal,
  account,
  setAccount,
  value,
  setVSP,
  options,
}: SyncVSPFailedTicketsProps) => {
  // Generated ids tie each caption to its select for screen readers and stay unique if the dialog
  // is mounted twice.
  const [accountLabel, vspLabel] = [useId(), useId()];
  // A VSP without a `pubkey` counts as not chosen, so `parentIsValid` is false until an account
  // and a VSP with its key are both there.
  return (
    <PassphraseModal
      show={show}
      modalTitle={modalTitle}
      onSubmit={onSubmit}
      onCancelModal={onCancelModal}
      parentIsValid={Boolean(account && value?.pubkey)}
    >
      <div>
        <div id={accountLabel} className={styles.label}>
          <T id="syncVsp.account" m="Account" />
        </div>
        <AccountsSelect
          className={styles.accountSelectInput}
          ariaLabelledBy={accountLabel}
          account={account}
          onChange={setAccount}
        />
      </div>
      <div>
        <div id={vspLabel} className={styles.label}>
          <T id="syncVsp.vsp" m="VSP Select" />
        </div>
        <VSPSelect ariaLabelledBy={vspLabel} value={value} onChange={setVSP} options={options} />
      </div>
    </PassphraseModal>
  );
};
