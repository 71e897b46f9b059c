/*
 * Lets the user decide on single kinds of external requests during the first run. It reuses
 * PrivacySettings from the settings page, whose changes go to the parent's tempSettings through
 * onChangeTempSettings. Nothing is saved here: Accept and Cancel just call the parent's callbacks.
 */
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { PrivacySettings } from "#app/components/views/SettingsPage/PrivacyandSecuritySettingsTab/index.ts";
import type { useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { SubTitle, Title } from "../../helpers/index.ts";
import styles from "./CustomPrivacyOptions.module.css";

/**
 * Taking both types from the return type of useSettings keeps them in step with the hook when it
 * changes.
 */
type Props = Pick<ReturnType<typeof useSettings>, "tempSettings" | "onChangeTempSettings"> & {
  /**
   * Returns to the cards without saving.
   */
  toggleCustomPrivacy: () => void;
  /**
   * The parent saves tempSettings first, and ends the privacy step if that succeeds.
   */
  acceptCustomPrivacy: () => void;
};

export const CustomPrivacyOptions = (props: Props) => {
  const { toggleCustomPrivacy, acceptCustomPrivacy, tempSettings, onChangeTempSettings } = props;
  return (
    <div className={styles.customPrivacySettings}>
      <Title>
        <T id="privacy.custom.title" m="Custom Privacy Options" />
      </Title>
      <SubTitle className={styles.subTitle}>
        <T
          id="privacy.custom.titleSub"
          m="Select which external requests Quelmont is allowed to make. You can change this later on the app settings page."
        />
      </SubTitle>
      <PrivacySettings tempSettings={tempSettings} onChangeTempSettings={onChangeTempSettings} />
      <div className={styles.privacyButtons}>
        <InvisibleButton onClick={toggleCustomPrivacy}>
          <T id="privacy.custom.cancel" m="Cancel" />
        </InvisibleButton>
        <KeyBlueButton onClick={acceptCustomPrivacy}>
          <T id="privacy.custom.accept" m="Accept" />
        </KeyBlueButton>
      </div>
    </div>
  );
};
