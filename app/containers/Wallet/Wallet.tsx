import { type ReactNode, useEffect, useRef, useState } from "react";
import { Routes, useLocation } from "react-router";
import { ScreenBoundary } from "#app/components/ErrorScreen/index.ts";
import { BlurableContainer, PageBody } from "#app/components/layout/index.ts";
import { SideBar } from "#app/components/SideBar/index.ts";
import { StaticSwitch } from "#app/components/shared/StaticSwitch/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { useWallet } from "../hooks/index.ts";
import { detailRoutes, hasDetails, renderRoutes, walletRoutes } from "../screens.tsx";
import styles from "./Wallet.module.css";

/** The keyboard focus continues here, and returns to the control that opened this screen. */
const Details = ({ children }: { children: ReactNode }) => {
  const details = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const opener = document.activeElement;
    details.current?.focus({ preventScroll: true });
    return () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    };
  }, []);
  return (
    <div ref={details} tabIndex={-1} className={styles.details}>
      {children}
    </div>
  );
};

/** The screens of an open wallet, beside its menu. */
export const Wallet = () => {
  useWallet();
  const location = useLocation();
  const isCovered = hasDetails(location.pathname);
  const [uncovered, setUncovered] = useState(location);
  if (!isCovered && uncovered !== location) setUncovered(location);
  return (
    <PageBody>
      {/* no menu, because its links would open screens of a wallet that never opened */}
      {location.pathname !== "/invalidRPCVersion" && <SideBar />}
      <BlurableContainer className={styles.content}>
        <ScreenBoundary>
          {/* stays mounted, so that its scroll position is kept for the way back */}
          <div className={classNames(styles.page, isCovered && styles.covered)} inert={isCovered}>
            <StaticSwitch location={isCovered ? uncovered : location} className={styles.staticSwitch}>
              {renderRoutes(walletRoutes)}
            </StaticSwitch>
          </div>
          {isCovered && (
            <Details>
              <Routes key={location.key}>{renderRoutes(detailRoutes)}</Routes>
            </Details>
          )}
        </ScreenBoundary>
      </BlurableContainer>
    </PageBody>
  );
};
