/*
 * Lays out the privacy tab as up to two groups, the passphrase above the external requests. The
 * settings and their setter come from one useSavedSettings call and are handed down to
 * PrivacySettings, while the passphrase part fetches its own data through its hook. The two class
 * names only adjust the layout.
 */
import { Subtitle } from "#app/components/shared/Subtitle/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Group, useSavedSettings, Wrapper } from "../helpers/index.ts";
import styles from "./PrivacyandSecuritySettingsTab.module.css";
import { PrivacySettings } from "./PrivacySettings/PrivacySettings.tsx";
import { PrivatePassphraseSettings } from "./PrivatePassphraseSettings/PrivatePassphraseSettings.tsx";

type Props = {
  /** For screens with another column layout. */
  wrapperClassName?: string;
  /**
   * Goes to the box with the checkboxes; the passphrase box doesn't get it.
   */
  boxClassName?: string;
};

/** The wallet's passphrase, and the allowed external requests. Every change is saved immediately. */
export const PrivacyandSecuritySettingsTab = ({ wrapperClassName, boxClassName }: Props) => {
  // walletReady decides whether the passphrase group is drawn at all; the privacy group is there
  // either way.
  const { tempSettings, onChangeTempSettings, walletReady } = useSavedSettings();
  return (
    <Wrapper className={classNames(styles.wrapper, wrapperClassName)}>
      {walletReady && (
        <Group>
          <Subtitle
            className={styles.subtitle}
            title={<T id="settings.getstartpage.group-title.privatePassphrase" m="Private Passphrase" />}
          />
          <PrivatePassphraseSettings />
        </Group>
      )}
      <Group>
        <Subtitle
          className={styles.subtitle}
          title={<T id="settings.getstartpage.group-title.privacy-and-security" m="Privacy and Security" />}
        />
        <PrivacySettings
          tempSettings={tempSettings}
          onChangeTempSettings={onChangeTempSettings}
          boxClassName={boxClassName}
        />
      </Group>
    </Wrapper>
  );
};
