/** For tests: a screen in the page's own surroundings, with a store and a place of its own. */
import { render } from "@testing-library/react";
import type { ReactNode } from "react";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { PageRouter } from "#app/index/PageRouter.tsx";
import type { PageHistory, Store } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";

export const drawScreen = (screen: ReactNode, { store, history }: { store: Store; history: PageHistory }) =>
  render(
    <ThemeProvider themes={{ light: {}, dark: {} }} defaultThemeName="light">
      <StoreProvider store={store}>
        <LocaleProvider locale={en}>
          <PageRouter history={history}>
            {screen}
            <div id="modal-portal" />
          </PageRouter>
        </LocaleProvider>
      </StoreProvider>
    </ThemeProvider>,
  );
