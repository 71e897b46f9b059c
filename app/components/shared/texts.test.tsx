// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { drawPage } from "#test/page/draw.tsx";
import { testState } from "#test/page/testState.ts";
import Documentation from "./Documentation/index.ts";
import { LoadingError, TruncatedText } from "./index.ts";

/**
 * Vitest moves `vi.mock` above the imports, so the function used by its factory has to be created
 * by `vi.hoisted`, which runs earlier still.
 */
const openExternalURL = vi.hoisted(() => vi.fn());
vi.mock("#app/bridge.ts", () => ({ wallet: { openExternalURL } }));
vi.mock("#app/i18n/docs/index.ts", () => ({
  Docs: {
    en: {
      Both: "English",
      OnlyEnglish: "English",
      Linked: "See [the site](https://x.example/a?b=c) or [run](javascript:alert(1))",
    },
    pt: { Both: "Português" },
    zh: { Both: "中文", Elsewhere: "中文" },
    zh_HK: { Both: "中文（繁體）" },
  },
}));

afterEach(cleanup);

// The kept characters are split between both ends: 4 gives 2 + 2. Of an odd number, the extra one
// goes to the end if the text has an even length (10 characters, max 5: 2 + 3) and to the start if
// it is odd (11 characters: 3 + 2). A text no longer than max stays whole, as it does with a
// negative max.
it.each([
  { text: "abcdefghij", max: 4, shown: "ab...ij" },
  { text: "abcdefghij", max: 5, shown: "ab...hij" },
  { text: "abcdefghijk", max: 5, shown: "abc...jk" },
  { text: "abcdefghij", max: 9, shown: "abcd...fghij" },
  { text: "abcdefghij", max: 1, shown: "...j" },
  { text: "abcdefghij", max: 10, shown: "abcdefghij" },
  { text: "abcdefghij", max: -1, shown: "abcdefghij" },
])("$text truncated to $max characters is $shown", ({ text, max, shown }) => {
  expect(drawPage(<TruncatedText text={text} max={max} />).container.textContent).toBe(shown);
});

/**
 * Replaces nothing but the locale; the other settings keep their values from the test state.
 */
const inLocale = (locale: string) => {
  const { currentSettings } = testState().settings;
  return { settings: { currentSettings: { ...currentSettings, locale } } };
};

const NOTICE =
  "Document 'OnlyEnglish' is unavailable in the current language. Please request it in the community channels.";

// A region falls back to its language, and Chinese for Hong Kong to `zh`, both without a notice.
// The notice follows the text only where English stands in for another language, so en-GB shows
// none.
it.each([
  { locale: "en-GB", name: "OnlyEnglish", shown: "English" },
  { locale: "pt-BR", name: "Both", shown: "Português" },
  { locale: "pt-BR", name: "OnlyEnglish", shown: `English${NOTICE}` },
  { locale: "zh-HK", name: "Both", shown: "中文（繁體）" },
  { locale: "zh-HK", name: "Elsewhere", shown: "中文" },
])("in $locale the document $name shows $shown", ({ locale, name, shown }) => {
  expect(drawPage(<Documentation name={name} />, { state: inLocale(locale) }).container.textContent).toBe(shown);
});

it("a document's links open in the browser, and unsafe addresses are removed", async () => {
  const { user } = drawPage(<Documentation name="Linked" />);
  await user.click(screen.getByText("the site"));
  await user.click(screen.getByText("run"));
  // Compares the number and order of the calls too. The mock is not reset in between, which works
  // because no other test here clicks a link.
  expect(openExternalURL.mock.calls).toEqual([["https://x.example/a?b=c"], [""]]);
});

it.each([
  { props: {}, told: "Something went wrong, please reload " },
  { props: { errorMessageDescription: "no answer" }, told: "Something went wrong, please reload no answer" },
  { props: { errorMessage: "No list", errorMessageDescription: 404 }, told: "No list 404" },
])("content that could not be loaded shows: $told", ({ props, told }) => {
  drawPage(<LoadingError reload={() => {}} {...props} />);
  // Two levels above the button is the element that holds both message and button, so the text
  // ends with the button's own label.
  expect(screen.getByRole("button", { name: "Reload" }).parentElement?.parentElement?.textContent).toBe(
    `${told}Reload`,
  );
});
