/** Renders the start page with the local network's real daemons, and controls it like a user. */
import { configure, fireEvent, screen, waitFor } from "@testing-library/react";
import { expect } from "vitest";
import { GetStartedPage } from "#app/components/views/GetStartedPage/index.ts";
import { eventually } from "#test/eventually.ts";
import { drawPage } from "./draw.tsx";
import { type Home, launch, PASSPHRASE } from "./launch.ts";

// `launch.ts` shortens timers to a tenth, which includes this timeout
const TIMEOUT_MS = 600_000;
configure({ asyncUtilTimeout: TIMEOUT_MS });

export const openStartPage = (home: Home, options?: Parameters<typeof launch>[1]) => {
  const page = launch(home, options);
  const drawn = drawPage(<GetStartedPage />, page);
  return {
    ...page,
    ...drawn,
    /** Mounts the page again, like a change of the language. */
    drawAnew: () => drawn.rerender(<GetStartedPage key="anew" />),
    /** Waits until the page has navigated to a route. */
    arrives: (place: string) => eventually(() => expect(page.history.location.pathname).toBe(place)),
  };
};

/** Clicks a button once it exists and is enabled. */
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
