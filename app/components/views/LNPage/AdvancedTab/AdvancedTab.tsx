/*
 * Lays out the advanced tab of the Lightning page and the header that goes with it. The tab itself
 * shows only the node's alias and key. The backup, watchtower and network sections take no props,
 * since each fetches its own data and commands through a hook, so they can be moved or removed
 * independently.
 */
import { InfoDocModalButton } from "#app/components/buttons/index.ts";
import { CopyableText, LabelledValues, Subtitle } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { LNTabHeader } from "../BalancesHeader/BalancesHeader.tsx";
import { Column, Panel } from "../Frame/Frame.tsx";
import { useLNPage } from "../hooks/useLNPage.ts";
import styles from "./AdvancedTab.module.css";
import { Backup } from "./Backup/Backup.tsx";
import { Network } from "./Network/Network.tsx";
import { Watchtowers } from "./Watchtowers/Watchtowers.tsx";

export const AdvancedTabHeader = () => (
  <LNTabHeader>
    <T id="ln.advancedTab.description.header" m="On-chain balance and actions of the LN Wallet" />
  </LNTabHeader>
);

/** The node's data, the backup of its channels, watchtowers, and searches in the network. */
export const AdvancedTab = () => {
  // While identityPubkey is empty, the && below passes that empty value on instead of a copyable
  // text, so there is no copy control for a missing key.
  const { info } = useLNPage();
  return (
    <Column>
      <Subtitle title={<T id="ln.advancedTab.infos" m="Infos" />} />
      <Panel>
        <LabelledValues
          className={styles.nodeInfos}
          values={[
            { label: <T id="ln.advancedTab.nodeInfos.alias" m="Node Alias" />, value: info.alias },
            {
              label: <T id="ln.advancedTab.nodeInfos.ID" m="Node ID" />,
              value: info.identityPubkey && <CopyableText>{info.identityPubkey}</CopyableText>,
            },
          ]}
        />
      </Panel>
      <Subtitle title={<T id="ln.advancedTab.backup" m="Backup" />} className={styles.backupSubtitle}>
        <InfoDocModalButton document="LNBackupInfo" double draggable />
      </Subtitle>
      <Backup />
      <Subtitle title={<T id="ln.watchtowersTab.addWatchtowerHeader" m="Add Watchtower" />} />
      <Watchtowers />
      <Subtitle title={<T id="ln.advancedTab.network" m="Network" />} />
      <Network />
    </Column>
  );
};
