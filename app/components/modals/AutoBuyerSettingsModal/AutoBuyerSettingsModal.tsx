/*
 * Edits the settings for automatic ticket purchases without storing any of them: the values come
 * in as props, each edit goes out through a setter, and saving hands the current values to
 * onSubmit. The Save button and the inputs share one submit function, which does nothing while a
 * VSP's information is being requested. An error appears only after an attempt to save.
 */
import { type ReactNode, useId } from "react";
import { useIntl } from "react-intl";
import { CvUiButton } from "#app/components/buttons/CvUiButton/CvUiButton.tsx";
import { InvisibleCvUiButton } from "#app/components/buttons/InvisibleCvUiButton/InvisibleCvUiButton.tsx";
import { AccountsSelect } from "#app/components/inputs/AccountsSelect/AccountsSelect.tsx";
import { FloatInput } from "#app/components/inputs/FloatInput/FloatInput.tsx";
import { TavInput } from "#app/components/inputs/TavInput/TavInput.tsx";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./AutoBuyerSettingsModal.module.css";

/** The auto-buyer's settings in the dialog: any of them may be missing. */
export type AutoBuyerEntries = {
  /**
   * Only the atoms are read here. The setter also passes a text value, which this dialog doesn't
   * use.
   */
  balanceToMaintain?: { atomValue: number };
  account?: AccountOption;
  /** In percent; a text once it was edited. */
  maxFeePercentage?: number | string;
};

export type AutoBuyerSettingsModalProps = AutoBuyerEntries & {
  show?: boolean;
  /**
   * Gets the entries as they are, even if some are missing or isValid is false, so the parent has
   * to check them. A fee edited to 5 arrives as the text "5", not as a number.
   */
  onSubmit: (entries: AutoBuyerEntries) => void;
  onCancelModal: () => void;
  setBalanceToMaintain: (amount: { value: string; atomValue: number }) => void;
  setAccount: (account: AccountOption) => void;
  /**
   * Without this setter the fee field isn't rendered, but a given maxFeePercentage is still
   * submitted.
   */
  setMaxFeePercentage?: (typed: string) => void;
  /** A VSP's information is being requested. */
  isGetVSPAttempt?: boolean;
  notMixedAccounts?: readonly number[];
  /**
   * Only false can show the error; null and undefined show none, even after an attempt to save.
   */
  isValid?: boolean | null;
  /**
   * Replaces the default text "Fill all fields.", which is used when this is empty.
   */
  errorMsg?: ReactNode;
  /** The user has tried to save. */
  clicked?: boolean;
};

/**
 * Settings of the ticket auto-buyer: its account, the balance to maintain, and the largest VSP fee. The parent
 * component stores them.
 */
export const AutoBuyerSettingsModal = ({
  show,
  onSubmit,
  onCancelModal,
  balanceToMaintain,
  setBalanceToMaintain,
  account,
  setAccount,
  maxFeePercentage,
  setMaxFeePercentage,
  isGetVSPAttempt,
  notMixedAccounts,
  isValid,
  errorMsg,
  clicked,
}: AutoBuyerSettingsModalProps) => {
  const { formatMessage } = useIntl();
  // Ties the visible "From" text to the account selection for screen readers. An id from useId
  // stays unique even if the dialog is rendered twice.
  const accountLabel = useId();
  const submit = () => {
    // The button is disabled during a request, but the inputs call this function directly, so the
    // request has to be checked here as well.
    if (!isGetVSPAttempt) onSubmit({ balanceToMaintain, account, maxFeePercentage });
  };
  return (
    <Modal show={show} className={styles.modal} onCancelModal={onCancelModal}>
      <CloseMark onClick={onCancelModal} />
      <ModalTitle className={styles.title}>
        <T id="autoBuyerSettings.header" m="Automatic ticket purchases" />
      </ModalTitle>
      <TavInput
        id="balanceToMaintainInput"
        newBiggerFontStyle
        label={<T id="vsp.autobuyer.balanceToMaintain" m="Balance to Maintain" />}
        placeholder={formatMessage({ id: "vsp.autobuyer.balanceToMaintain.placeholder", defaultMessage: "Amount" })}
        amount={balanceToMaintain?.atomValue}
        onChangeAmount={setBalanceToMaintain}
        onKeyDownSubmit={submit}
      />
      <div>
        <div id={accountLabel} className={styles.label}>
          <T id="vsp.autobuyer.accountFrom" m="From" />
        </div>
        <AccountsSelect
          account={account}
          onChange={setAccount}
          filterAccounts={notMixedAccounts}
          hideSpendable
          selectWithBigFont
          ariaLabelledBy={accountLabel}
        />
      </div>
      {setMaxFeePercentage && (
        <FloatInput
          id="maxFeePercentage"
          newBiggerFontStyle
          label={<T id="vsp.autobuyer.maxFeePercentage.label" m="Maximum Fee" />}
          placeholder={formatMessage({
            id: "vsp.autobuyer.maxFeePercentage.placeholder",
            defaultMessage: "Percent",
          })}
          unit="%"
          value={maxFeePercentage}
          onChange={({ target }) => setMaxFeePercentage(target.value)}
          onKeyDownSubmit={submit}
        />
      )}
      {clicked && isValid === false && (
        <div className={styles.error} role="alert">
          {errorMsg || <T id="autobuyer.startErr" m="Fill all fields." />}
        </div>
      )}
      <div className={styles.buttons}>
        <InvisibleCvUiButton onClick={onCancelModal}>
          <T id="autoBuyerSettings.cancel" m="Cancel" />
        </InvisibleCvUiButton>
        <CvUiButton loading={isGetVSPAttempt} disabled={isGetVSPAttempt} onClick={submit}>
          <T id="autoBuyerSettings.save" m="Save" />
        </CvUiButton>
      </div>
    </Modal>
  );
};
