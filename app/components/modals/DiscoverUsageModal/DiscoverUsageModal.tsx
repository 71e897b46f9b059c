/*
 * Shows a form for the gap limit that keeps no state of its own. Each edit leaves as a string
 * through setGapLimit, and the value to display and the verdict on it come back as gapLimit and
 * isValid. Submitting therefore hands over the gapLimit property, not the raw text of the field.
 */
import { useIntl } from "react-intl";
import { CvUiButton } from "#app/components/buttons/CvUiButton/CvUiButton.tsx";
import { InvisibleCvUiButton } from "#app/components/buttons/InvisibleCvUiButton/InvisibleCvUiButton.tsx";
import { IntegerInput } from "#app/components/inputs/IntegerInput/IntegerInput.tsx";
import { ShowError } from "#app/components/shared/ShowError/ShowError.tsx";
import type { GapLimit } from "#app/hooks/useGapLimit.ts";
import { T } from "#app/i18n/T.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./DiscoverUsageModal.module.css";

export type DiscoverUsageModalProps = {
  show?: boolean;
  onSubmit: (gapLimit: GapLimit) => void;
  onCancelModal: () => void;
  gapLimit: GapLimit;
  setGapLimit: (typed: string) => void;
  /** Undefined before the entry was checked. */
  isValid: boolean | null;
};

/** Asks for the gap limit when discovering used addresses. Only its own buttons close it. */
export const DiscoverUsageModal = (props: DiscoverUsageModalProps) => {
  // isValid has three states. Null disables the submit button without showing an error, false
  // disables it and shows the error, and true enables it. This is why the error below compares
  // with false instead of negating.
  const { show, onSubmit, onCancelModal, gapLimit, setGapLimit, isValid } = props;
  const { formatMessage } = useIntl();
  // Shared by the button and the input's onKeyDownSubmit. The keyboard does not go through the
  // disabled button, so validity has to be checked here as well.
  const submit = () => {
    if (isValid) onSubmit(gapLimit);
  };
  // Modal is given no onCancelModal on purpose of the rule above: only the close mark and Cancel
  // are connected to that handler.
  return (
    <Modal show={show} className={styles.discoverUsage}>
      <CloseMark onClick={onCancelModal} />
      <ModalTitle className={styles.title}>
        <T id="settings.discoverUsage" m="Discover Address Usage" />
      </ModalTitle>
      <p className={styles.description}>
        <T
          id="settings.discoverUsageContent"
          m="In some rare circumstances, addresses may not be discovered with the default gap limit of 20.  It's recommended to only use this functionality after trying other options and discussing with Support staff.  And be aware that raising the gap limit above 100 will lead to excessive loading times to complete this request."
        />
      </p>
      <IntegerInput
        id="gapLimitInput"
        newBiggerFontStyle
        label={<T id="discoverUsage.gapLimitLbl" m="Gap Limit" />}
        placeholder={formatMessage({ id: "settings.GapLimit.placeholder", defaultMessage: "Gap Limit" })}
        value={gapLimit}
        onChange={({ target }) => setGapLimit(target.value)}
        onKeyDownSubmit={submit}
      />
      <ShowError error={isValid === false && <T id="discoverUsage.startErr" m="Fill all fields." />} />
      <div className={styles.toolbar}>
        <InvisibleCvUiButton onClick={onCancelModal}>
          <T id="discoverUsage.cancel" m="Cancel" />
        </InvisibleCvUiButton>
        <CvUiButton disabled={!isValid} onClick={submit}>
          <T id="discoverUsage.save" m="Discover Address Usage" />
        </CvUiButton>
      </div>
    </Modal>
  );
};
