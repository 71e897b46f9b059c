import { cleanShutdown } from "#app/actions/DaemonActions.ts";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { PageBody } from "#app/components/layout/index.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { isTestNet } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import styles from "./ShutdownPage.module.css";

/** Stops all daemons, and is shown until the window closes. */
export const ShutdownPage = () => {
  const dispatch = useDispatch();
  useMountEffect(() => void dispatch(cleanShutdown()));
  return (
    <PageBody getStarted isTestNet={useSelector(isTestNet)}>
      <TavrelLoading className={styles.loading} />
      <h1 className={styles.shutdownText}>
        <T id="shutdown.header.title" m="Shutting down Quelmont" />
      </h1>
    </PageBody>
  );
};
