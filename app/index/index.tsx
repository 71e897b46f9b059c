/** The page's entry point: reads the configuration, and renders the first screen in the stored theme and language. */
import "#app/style/global.css";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { logError, logUncaughtErrors } from "#app/actions/core/errorLog.ts";
import { wallet } from "#app/bridge.ts";
import { App } from "#app/containers/App/App.tsx";
import { copyWith, ThemeProvider } from "#app/du-do/index.ts";
import { readTranslationsWith } from "#app/i18n/locales/index.ts";
import { configureStore, createPageHistory, initialState } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { fonts } from "#app/style/fonts.ts";
import { startThemeName } from "#app/style/startTheme.ts";
import { PageRouter } from "./PageRouter.tsx";
import { themes } from "./themes.ts";

logUncaughtErrors();
readTranslationsWith(wallet.getTranslation);
copyWith(wallet.copyToClipboard);
const history = createPageHistory();
const store = configureStore(initialState(wallet), history, logError);
const themeName = startThemeName(store.getState().settings.currentSettings.theme);

// synchronously, because the window appears as soon as this script has run
flushSync(() =>
  createRoot(document.getElementById("root") as HTMLElement).render(
    <ThemeProvider themes={themes} defaultThemeName={themeName} fonts={fonts}>
      <StoreProvider store={store}>
        <PageRouter history={history}>
          <App />
        </PageRouter>
      </StoreProvider>
    </ThemeProvider>,
  ),
);
