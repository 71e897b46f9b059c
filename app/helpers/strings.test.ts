/*
 * Pins down how typed amounts are cleaned and cut, how look-alike names are told apart, and how
 * random strings are drawn, mostly through tables of inputs and exact results.
 */
import { expect, it } from "vitest";
import { limitFractionalDigits, makeRandomString, restrictToStdDecimalNumber, withVisibleLetters } from "./strings.ts";

// In 1,000.25 the comma becomes a point too, so 1.000.25 is cut before its second point and leaves
// 1.000.
it.each([
  ["1,5", "1.5"],
  [".5", "0.5"],
  ["1..5", "1.5"],
  ["1.2.3", "1.2"],
  ["12.", "12."],
  ["0012", "0012"],
  ["-5", "5"],
  ["1e5", "15"],
  ["abc", ""],
  ["1 000,25", "1000.25"],
  ["1,000.25", "1.000"],
])("a typed %j becomes %j", (typed, kept) => {
  expect(restrictToStdDecimalNumber(typed)).toBe(kept);
});

it.each([
  ["12.3456", 2, "12.34"],
  ["12.3", 2, "12.3"],
  ["12", 2, "12"],
  ["0.123456789", 8, "0.12345678"],
  ["12.999", 2, "12.99"],
  [12.3456, 2, 12.3456],
  ["12.3456", undefined, "12.3456"],
])("%j with at most %j fractional digits is %j", (value, digits, limited) => {
  expect(limitFractionalDigits(value, digits)).toBe(limited);
});

// The emoji row keeps its joiner, and мой wallet stays as typed because neither word mixes
// alphabets.
it.each([
  ["mine\u200b", "mine\\u{200b}"],
  ["\u202eenim", "\\u{202e}enim"],
  ["min\ne", "min\\u{a}e"],
  ["my\u2800own\ufffc", "my\\u{2800}own\\u{fffc}"],
  ["my\u00a0own", "my\\u{a0}own"],
  [" my  own ", "\\u{20}my\\u{20}\\u{20}own\\u{20}"],
  ["my own 私の\u3000財布", "my own 私の\u3000財布"],
  ["m\u0456ne", "m\\u{456}ne"],
  ["\u0430\u0440p", "\\u{430}\\u{440}p"],
  ["мой wallet, 私のwallet", "мой wallet, 私のwallet"],
  [
    "Für Müller \u2764\ufe0f \u{1f469}\u{1f3fd}\u200d\u{1f680}",
    "Für Müller \u2764\ufe0f \u{1f469}\u{1f3fd}\u200d\u{1f680}",
  ],
])("the name %j is shown as %j", (name, shown) => {
  expect(withVisibleLetters(name)).toBe(shown);
});

// With 20,000 draws a missing letter is practically impossible, so the 62 won't fail by chance.
it("random strings use the whole alphabet and have exactly the requested length", () => {
  expect(makeRandomString(0)).toBe("");
  expect(makeRandomString(10)).toMatch(/^[A-Za-z0-9]{10}$/);
  expect(new Set(makeRandomString(20_000)).size).toBe(62);
});
