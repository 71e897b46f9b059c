/** For tests: draws a part of the page with all that stands around it there. */
import { render } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import type { ReactNode } from "react";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { testState } from "#app/selectors/testState.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { PageRouter } from "./PageRouter.tsx";

type Place = { path?: string; state?: Parameters<typeof testState>[0] };

/**
 * Renders the element in English inside the providers. Without a place it starts at "/home". The
 * result holds the queries of `render` and a `user` for input, and also the very `store` and
 * `history` that the element uses, so a test can change or check them.
 */
export const drawPage = (element: ReactNode, { path = "/home", state }: Place = {}) => {
  const history = createPageHistory(path);
  // The store and `PageRouter` need the same history: links navigate in it, but the route shown is
  // read from the store.
  const store = configureStore(testState(state), history);
  const drawn = render(
    <ThemeProvider themes={{ light: {} }} defaultThemeName="light">
      <StoreProvider store={store}>
        <PageRouter history={history}>
          <LocaleProvider locale={en}>
            {element}
            <div id="modal-portal" />
          </LocaleProvider>
        </PageRouter>
      </StoreProvider>
    </ThemeProvider>,
  );
  return { ...drawn, user: userEvent.setup(), store, history };
};
