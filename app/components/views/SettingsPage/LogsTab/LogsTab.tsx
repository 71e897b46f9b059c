import { Log } from "#app/components/shared/Log/index.ts";
import { Subtitle } from "#app/components/shared/Subtitle/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./LogsTab.module.css";
import { useLogging } from "./useLogging.tsx";

/** The log output of the programs that the wallet uses. */
export const LogsTab = () => (
  <>
    <Subtitle className={styles.subtitle} title={<T id="logs.subtitle" m="System Logs" />} />
    {useLogging().map(({ name, ...view }) => (
      <Log key={name} {...view} />
    ))}
  </>
);
