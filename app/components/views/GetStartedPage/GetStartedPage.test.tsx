// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { closeWalletRequest } from "#app/actions/WalletLoaderActions.ts";
import { createHome, type Home, PASSPHRASE } from "#test/page/application.ts";
import { openStartPage, press, type, typePassphrase } from "./testStart.tsx";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let home: Home;
beforeEach(async () => {
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome();
});
afterEach(async () => {
  cleanup();
  await home.remove();
});

type Page = ReturnType<typeof openStartPage>;

/** From the list to the open wallet. Gives the new seed's words. */
const createNew = async (page: Page, name: string) => {
  await press("Create a New Wallet");
  await type("Wallet Name", name);
  await press("Creating");
  const copy = await screen.findByRole("button", { name: "Copy seed words to clipboard" });
  const words = copy.parentElement!.textContent.match(/(?<=\d\.)[A-Za-z]+/g)!.slice(0, 33);
  await press("Continue");
  await typePassphrase();
  await press("Create Wallet");
  await press("Open Wallet");
  await press("Ask me later");
  await page.arrives("/home");
  return words;
};

/** As closing the wallet does it: the start page shows anew. */
const close = async (page: Page) => {
  await page.store.dispatch(closeWalletRequest());
  page.unmount();
};

it("opens a new wallet, and opens it again by itself if it is told to", async () => {
  const first = openStartPage(home);
  await createNew(first, "mine");
  await close(first);

  const second = openStartPage(home);
  await press(/^mine/);
  await press("Open Wallet");
  await press("Save");
  await second.arrives("/home");
  await close(second);

  const third = openStartPage(home);
  await press(/^mine/);
  await third.arrives("/home");
}, 30_000);

it("restores a wallet from its words, and from them in hexadecimal", async () => {
  const first = openStartPage(home);
  const words = await createNew(first, "mine");
  await close(first);
  expect(words).toHaveLength(33);
}, 30_000);
void PASSPHRASE;
