/*
 * Combines a button that launches the trading window with notes and a log that can be unfolded.
 * The log text comes from useDexLogs, which polls for as long as this component is mounted.
 */
import { useState } from "react";
import { launchDexWindow } from "#app/actions/DexActions.ts";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { Documentation, Log } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { useDispatch } from "#app/store/react.ts";
import styles from "./DexView.module.css";
import { useDexLogs } from "./useDexLogs.ts";

/** Opens the trading window, which contains the rest of the exchange. */
export const DexView = () => {
  const dispatch = useDispatch();
  // Polling doesn't depend on isExpanded, so the text is already current when the user unfolds the
  // log.
  const log = useDexLogs();
  const [isExpanded, setExpanded] = useState(false);
  return (
    <div className={styles.container}>
      <Documentation name="DexNotes" className={styles.notes} />
      <KeyBlueButton onClick={() => void dispatch(launchDexWindow())}>
        <T id="dex.launchDexWindow" m="Launch DEX Window" />
      </KeyBlueButton>
      <Log
        title={<T id="dex.logs" m="Logs" />}
        log={log}
        expanded={isExpanded}
        onShowLog={() => setExpanded(true)}
        onHideLog={() => setExpanded(false)}
      />
    </div>
  );
};
