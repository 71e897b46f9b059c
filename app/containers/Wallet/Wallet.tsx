import { Routes, useLocation } from "react-router";
import { ScreenBoundary } from "#app/components/ErrorScreen/index.ts";
import { BlurableContainer, PageBody } from "#app/components/layout/index.ts";
import { SideBar } from "#app/components/SideBar/index.ts";
import { StaticSwitch } from "#app/components/shared/StaticSwitch/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { useWallet } from "../hooks/index.ts";
import { detailRoutes, hasDetails, renderRoutes, walletRoutes } from "../screens.tsx";
import styles from "./Wallet.module.css";

/** The screens of an open wallet, beside its menu. */
export const Wallet = () => {
  const { expandSideBar } = useWallet();
  const { pathname, key } = useLocation();
  const isCovered = hasDetails(pathname);
  return (
    <PageBody>
      {/* its menu would lead to screens of a wallet that never opened */}
      {pathname !== "/invalidRPCVersion" && <SideBar />}
      <BlurableContainer className={classNames(styles.content, expandSideBar ? styles.pageView : styles.reducedBar)}>
        <ScreenBoundary>
          {/* it keeps its place and its rows for the way back */}
          <div className={classNames(styles.page, isCovered && styles.covered)} inert={isCovered}>
            <StaticSwitch className={styles.staticSwitch}>{renderRoutes(walletRoutes)}</StaticSwitch>
          </div>
          {isCovered && (
            <div className={styles.details}>
              <Routes key={key}>{renderRoutes(detailRoutes)}</Routes>
            </div>
          )}
        </ScreenBoundary>
      </BlurableContainer>
    </PageBody>
  );
};
