/** The application's root component: language, routes, notices, and the container for dialogs. */
import { Navigate, Route } from "react-router";
import { ScreenBoundary } from "#app/components/ErrorScreen/index.ts";
import { firstPaint, lazyComponent } from "#app/components/lazyComponent.tsx";
import { AboutModal, CantCloseModals, ConfirmationDialogModal } from "#app/components/modals/index.ts";
import { StaticSwitch } from "#app/components/shared/StaticSwitch/index.ts";
import { Motion, useTheme } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { GetStarted } from "../GetStarted/GetStarted.tsx";
import { useApp } from "../hooks/index.ts";
import { renderRoutes, topRoutes } from "../screens.tsx";
import styles from "./App.module.css";

const Wallet = lazyComponent(async () => (await import("../Wallet/Wallet.tsx")).Wallet);
/** Shows a Trezor's prompts over every screen. */
const TrezorModals = lazyComponent(async () => {
  // The import starts only once this promise resolves, so fetching these dialogs does not compete
  // with the first screen.
  await firstPaint();
  return (await import("#app/components/modals/TrezorModals/TrezorModals.tsx")).TrezorModals;
});
/**
 * Waits for the first paint too. It is rendered outside the ScreenBoundary and the routes, so a
 * change of screen does not unmount it.
 */
const Snackbar = lazyComponent(async () => {
  await firstPaint();
  return (await import("#app/components/Snackbar/index.ts")).Snackbar;
});

export const App = () => {
  // This hook runs above the keyed LocaleProvider. A new locale key remounts the provider's
  // children but not App, so the listeners that useApp adds on mount are not added a second time.
  const { locale, timeZone, uiAnimations, aboutModalMacOSVisible, hideAboutModalMacOS } = useApp();
  const { themeName } = useTheme();
  return (
    // a change of the language mounts everything below again
    <LocaleProvider key={locale.key} locale={locale} timeZone={timeZone}>
      <Motion isOn={uiAnimations} />
      <main className={themeName}>
        <ScreenBoundary>
          <StaticSwitch className={styles.appContainer}>
            <Route path="/" element={<Navigate to="/getstarted" replace />} />
            <Route path="/getstarted/*" element={<GetStarted />} />
            {renderRoutes(topRoutes)}
            <Route path="/*" element={<Wallet />} />
          </StaticSwitch>
        </ScreenBoundary>
        <Snackbar />
        <div id="modal-portal" />
        <div id="modal-portal-macos">
          <AboutModal show={aboutModalMacOSVisible} onCancelModal={hideAboutModalMacOS} />
        </div>
        <TrezorModals />
        <ConfirmationDialogModal />
        <div id="modal-portal-autobuyer-running">
          <CantCloseModals />
        </div>
      </main>
    </LocaleProvider>
  );
};
