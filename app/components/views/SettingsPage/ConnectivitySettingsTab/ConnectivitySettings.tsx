/*
 * Lays out the network and proxy groups together with the restart confirmation. Both groups get
 * the same edited settings and change callback, while the callbacks for saving and cancelling go
 * only to the modal.
 */
import { Subtitle } from "#app/components/shared/Subtitle/index.ts";
import { T } from "#app/i18n/T.tsx";
import { ConfirmRestartModal, type EditedSettings, Group, Wrapper } from "../helpers/index.ts";
import styles from "./ConnectivitySettings.module.css";
import { NetworkSettings } from "./NetworkSettings/NetworkSettings.tsx";
import { ProxySettings } from "./ProxySettings/ProxySettings.tsx";

type Props = EditedSettings & {
  onSaveSettings: () => void;
  showConfirmModal: boolean;
  onCancelConfirmModal: () => void;
  wrapperClassName?: string;
};

export const ConnectivitySettings = (props: Props) => {
  // The rest, edited, carries tempSettings and onChangeTempSettings. Taking the other props out
  // first keeps them from being spread into the two groups.
  const { onSaveSettings, showConfirmModal, onCancelConfirmModal, wrapperClassName, ...edited } = props;
  return (
    <Wrapper className={wrapperClassName}>
      <Group>
        <Subtitle
          className={styles.subtitle}
          title={<T id="settings.getstartpage.group-title.network" m="Network" />}
        />
        <NetworkSettings {...edited} />
      </Group>
      <Group>
        <Subtitle className={styles.subtitle} title={<T id="settings.getstartpage.group-title.proxy" m="Proxy" />} />
        <ProxySettings {...edited} />
      </Group>
      <ConfirmRestartModal show={showConfirmModal} onSubmit={onSaveSettings} onCancelModal={onCancelConfirmModal} />
    </Wrapper>
  );
};
