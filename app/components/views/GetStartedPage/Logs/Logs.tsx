import { LogsTab } from "#app/components/views/SettingsPage/LogsTab/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { BackButton, BackButtonArea } from "../helpers/index.ts";
import { GoBackMsg } from "../messages/index.ts";
import styles from "./Logs.module.css";

/** The programs' logs, for users who can't reach the settings. */
export const Logs = ({ onSendBack }: { onSendBack: () => void }) => (
  <>
    <BackButtonArea className={styles.backButtonArea}>
      <Tooltip content={<GoBackMsg />}>
        <BackButton onClick={onSendBack} />
      </Tooltip>
    </BackButtonArea>
    <LogsTab />
  </>
);
