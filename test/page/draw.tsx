/** Test helper: renders a part of the page inside its usual providers. */
import { render } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import type { ReactNode } from "react";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { PageRouter } from "#app/index/PageRouter.tsx";
import { configureStore, createPageHistory, type PageHistory, type Store } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { testState } from "./testState.ts";

type Page = { store: Store; history: PageHistory };
type Place = { path?: string; state?: Parameters<typeof testState>[0] };

const openPage = ({ path = "/home", state }: Place): Page => {
  const history = createPageHistory(path);
  // The store and the page's router must work on one location, so the same history object goes
  // into the store and into the returned page.
  return { store: configureStore(testState(state), history), history };
};

/** Renders on a new page, or on the one that `openFakeWallet` or `launch` returned. */
export const drawPage = (element: ReactNode, page: Place | Page = {}) => {
  // The `store` key tells a ready page from a `Place`. A ready page keeps its own store and
  // history, while the default `{}` leads to a new page at "/home".
  const { store, history } = "store" in page ? page : openPage(page);
  const drawn = render(element, {
    // The returned `rerender` uses this wrapper again, so a second rendering keeps the same store
    // and history.
    wrapper: ({ children }) => (
      <ThemeProvider themes={{ light: {}, dark: {} }} defaultThemeName="light">
        <StoreProvider store={store}>
          <PageRouter history={history}>
            <LocaleProvider locale={en}>
              {children}
              <div id="modal-portal" />
            </LocaleProvider>
          </PageRouter>
        </StoreProvider>
      </ThemeProvider>
    ),
  });
  return { ...drawn, user: userEvent.setup(), store, history };
};
