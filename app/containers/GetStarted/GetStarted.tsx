import { BlurableContainer } from "#app/components/layout/index.ts";
import { StaticSwitch } from "#app/components/shared/StaticSwitch/index.ts";
import { renderRoutes, startRoutes } from "../screens.tsx";
import styles from "./GetStarted.module.css";

/** The screens before a wallet is open. */
export const GetStarted = () => (
  <BlurableContainer className={styles.getStartedBody}>
    <StaticSwitch>{renderRoutes(startRoutes)}</StaticSwitch>
  </BlurableContainer>
);
