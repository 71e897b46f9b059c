// @vitest-environment happy-dom
import { render } from "@testing-library/react";
import { expect, it, vi } from "vitest";
import { LocaleProvider } from "./LocaleProvider.tsx";
import { localeOf, withMessages } from "./locales/index.ts";
import { T } from "./T.tsx";

// A missing or empty translation falls back to English silently. An unknown placeholder or a
// malformed plural falls back too, but with a warning.
it.each([
  { text: "Noch {days} Tage", shown: "Noch 3 Tage", faulty: false },
  { text: undefined, shown: "3 days left", faulty: false },
  { text: "", shown: "3 days left", faulty: false },
  { text: "Noch {tage} Tage", shown: "3 days left", faulty: true },
  { text: "Noch {days, plural, viele}", shown: "3 days left", faulty: true },
])("a translation $text is shown as $shown", ({ text, shown, faulty }) => {
  // Keeps the expected warnings off the console and records them for the last check.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const german = withMessages(localeOf("de")!, text === undefined ? {} : { "x.left": text });
  const { container } = render(
    <LocaleProvider locale={german}>
      <T id="x.left" m="{days} days left" values={{ days: 3 }} />
    </LocaleProvider>,
  );
  expect(container.textContent).toBe(shown);
  expect(warn.mock.calls.length > 0).toBe(faulty);
});

it.each([
  { key: "en", shown: "Mar 7" },
  { key: "en-GB", shown: "7 Mar" },
  { key: "en-AU", shown: "7 Mar" },
  { key: "de", shown: "7. März" },
])("shows a date as in $key", ({ key, shown }) => {
  // German needs its own message, because the English default would be formatted in English. The
  // other locales use the default text, formatted for their own region.
  const locale =
    key === "de" ? withMessages(localeOf(key)!, { "x.day": "{day, date, day-short-month}" }) : localeOf(key)!;
  // Months count from 0, so 2 is March. Local time is used for both creating and formatting the
  // date.
  const { container } = render(
    <LocaleProvider locale={locale}>
      <T id="x.day" m="{day, date, day-short-month}" values={{ day: new Date(2026, 2, 7) }} />
    </LocaleProvider>,
  );
  expect(container.textContent).toBe(shown);
});
