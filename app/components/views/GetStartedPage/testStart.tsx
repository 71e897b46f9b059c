/** For tests: the start page in front of the local network's real daemons, driven as its user does. */
import { configure, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { expect, vi } from "vitest";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { PageRouter } from "#app/index/PageRouter.tsx";
import { StoreProvider } from "#app/store/react.ts";
import { type Home, launch, PASSPHRASE } from "#test/page/application.ts";
import { GetStartedPage } from "./index.ts";

// in front of these daemons the page's pauses take a tenth of their time, and so does this one
configure({ asyncUtilTimeout: 100_000 });

export const openStartPage = (home: Home, options?: Parameters<typeof launch>[1]) => {
  const page = launch(home, options);
  const draw = (time: number) => (
    <ThemeProvider themes={{ light: {} }} defaultThemeName="light">
      <StoreProvider store={page.store}>
        <LocaleProvider locale={en}>
          <PageRouter history={page.history}>
            <GetStartedPage key={time} />
            <div id="modal-portal" />
          </PageRouter>
        </LocaleProvider>
      </StoreProvider>
    </ThemeProvider>
  );
  const drawn = render(draw(1));
  return {
    ...page,
    ...drawn,
    /** As a change of the language does it. */
    drawAnew: () => drawn.rerender(draw(2)),
    /** Waits until the page has got somewhere. */
    arrives: (place: string) => vi.waitFor(() => expect(page.history.location.pathname).toBe(place), 10_000),
  };
};

/** Waits for the button, and until it can be pressed. */
export const press = async (name: string | RegExp) => {
  const button = await waitFor(() => {
    const found = screen.getByRole<HTMLButtonElement>("button", { name });
    if (found.disabled) throw new Error(`${name} cannot be pressed`);
    return found;
  });
  fireEvent.click(button);
};

export const type = async (label: string, value: string) => {
  fireEvent.change(await screen.findByLabelText(label), { target: { value } });
};

export const typePassphrase = async (passphrase = PASSPHRASE) => {
  await type("Private passphrase", passphrase);
  await type("Repeat Private Passphrase", passphrase);
};
