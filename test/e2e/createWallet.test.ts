/** From the first launch to an open wallet, in the steps of a new user. */
import type { Frame } from "playwright-core";
import { expect, it } from "vitest";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { holds, startApplication } from "#test/harness/application.ts";

const PASSPHRASE = "correct horse";

/**
 * Clicks with the mouse, for the steps after the restart. The exact match keeps a button whose
 * name merely contains the text from counting.
 */
const press = (page: Frame, name: string) => page.getByRole("button", { name, exact: true }).click();

it("creates a wallet from the first launch on, and opens it again after a restart", async () => {
  const quelmont = await startApplication({ args: ["--testnet"] });
  const page = await quelmont.walletPage();
  // by keyboard alone: the next control is always a few Tab presses away
  const { keyboard } = page.page();
  // `tabs` is the exact number of Tab presses from the current focus to the button, not an upper
  // limit. One too many or too few leaves the focus elsewhere, so the poll below fails and Enter
  // is not pressed. A new control in front of a button therefore changes its count here; 0 means
  // that the button has the focus already.
  const choose = async (name: string | RegExp, tabs: number, place: Frame = page) => {
    const wanted = place.getByRole("button", { name });
    await wanted.waitFor();
    // on Electron, every page has a keyboard of its own
    const { keyboard } = place.page();
    for (let pressed = 0; pressed < tabs; pressed++) await keyboard.press("Tab");
    // a question is accepted only when no key was pressed for a moment
    const isReady = () =>
      wanted.evaluate((button) => button.matches(":focus-visible") && button.ariaDisabled !== "true");
    await expect.poll(isReady, { message: `${name} has the focus` }).toBe(true);
    await keyboard.press("Enter");
  };
  await choose("Continue", 3);
  await choose(/^Standard/, 1);
  await choose(/^Enable SPV/, 2);
  await choose("Skip", 1);

  await page.getByRole("button", { name: "Create a New Wallet" }).waitFor();
  await checkAccessibility(page);
  await choose("Create a New Wallet", 1);
  await page.getByLabel("Wallet Name").waitFor();
  await keyboard.type("mine");
  await keyboard.press("Enter");
  await page.getByRole("button", { name: "Copy seed words to clipboard" }).waitFor();
  await checkAccessibility(page);
  // Each seed word is shown as its number, a dot and letters, such as "3.apple", and this pattern
  // leaves all other text out.
  const words = await page.getByText(/^\d+\.[a-z]+$/i).allInnerTexts();
  expect(words).toHaveLength(33);
  await choose("Continue", 3);
  await page.getByText("Seed phrase verification").waitFor();
  await keyboard.press("Tab");
  // The number is cut off before the search, so "3.apple" is looked up as "apple". At position 2
  // among its row's buttons, two Tabs reach it from the first one and Enter picks it. No Tab is
  // pressed between rows, so the focus has to move to the next row's first button by itself.
  for (const [index, word] of words.entries()) {
    const row = page.getByRole("group", { name: `Word #${index + 1}`, exact: true });
    const candidates = await row.getByRole("button").allInnerTexts();
    const position = candidates.indexOf(word.replace(/^\d+\.\s*/, ""));
    for (let pressed = 0; pressed < position; pressed++) await keyboard.press("Tab");
    await keyboard.press("Enter");
  }
  await keyboard.type(PASSPHRASE);
  await keyboard.press("Tab");
  await keyboard.press("Tab");
  await keyboard.type(PASSPHRASE);
  await checkAccessibility(page);
  await keyboard.press("Enter");
  const confirmation = await quelmont.question();
  // the confirmation view gets the focus together with its text
  await holds(confirmation, "document.hasFocus() && document.activeElement.id === 'dialog'");
  await choose("Accept", 2, confirmation);

  await choose("Open Wallet", 0);
  await choose("Ask me later", 3);
  await page.getByText("Overview").waitFor();
  await quelmont.stop();

  // The second start shares only the home folder with the first, so the wallet can be listed only
  // if it was stored there.
  const again = await startApplication({ args: ["--testnet"], home: quelmont.home });
  const second = await again.walletPage();
  await second.getByRole("button", { name: /^mine/ }).click();
  await press(second, "Open Wallet");
  await press(second, "Save");
  await second.getByText("Overview").waitFor();
});
