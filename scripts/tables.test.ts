/** Checks that the application uses every translated text, and that each needs only the values of the English one. */
import { isPluralElement, type MessageFormatElement, parse, TYPE } from "@formatjs/icu-messageformat-parser";
import { describe, expect, it } from "vitest";
import staticDefaults from "#app/i18n/extracted/static/index.ts";
import { defaultFormats } from "#app/i18n/locales/formats.ts";
import type { Messages } from "#app/i18n/locales/messages.ts";
import { collect } from "./messages.mjs";

/**
 * The language is the bare file name: `../app/i18n/locales/tables/ar.json` becomes `ar`, which the
 * Arabic exception in `faultsOf` relies on.
 */
const tables = Object.entries(
  import.meta.glob<Messages>("../app/i18n/locales/tables/*.json", { eager: true, import: "default" }),
).map(([file, table]) => ({ language: file.replace(/^.*\/|\.json$/g, ""), table }));

/** Texts outside of the page, where values are inserted without plurals or formats. */
const isPlain = (id: string) => /^(appMenu|dialogs|confDialog)\./.test(id);
/**
 * Where both sources have an id, the static text wins, because it is spread last.
 */
const english: Messages = { ...collect().catalogue, ...staticDefaults };

/**
 * The `g` flag makes `match` return every occurrence. It would also make `test` remember its
 * position between calls, so use this only with `match`.
 */
const NAMES = /Quelmont|Tavrel|TAV\b|tavd|tavwallet|tavlnd|dazoruv|Civara|ballotd|Braidmix|tradec|Trezor|Ledger/g;
/** Names that Arabic texts may write in Arabic letters. */
const ARABIC = /^(Quelmont|Tavrel|Civara)$/;

const named: readonly string[] = [...Object.keys(defaultFormats.number), ...Object.keys(defaultFormats.date)];
const standard = ["percent", "short", "medium"];

type Argument = { name: string; kind: TYPE };

/** The arguments of a text, also those within its plurals. Fails on an undefined format. */
const argumentsOf = (elements: MessageFormatElement[]): Argument[] =>
  elements.flatMap((element): Argument[] => {
    // Literal text and the `#` of a plural name no argument.
    if (element.type === TYPE.literal || element.type === TYPE.pound) return [];
    // A failed expectation throws. Within `faultsOf` it is caught and listed as a fault of that
    // text, so the remaining texts are still checked.
    if ("style" in element && element.style) expect([...named, ...standard]).toContain(element.style);
    // A plural counts as an argument itself, followed by those of its options: `{n, plural, one
    // {{who}} other {#}}` gives `n` and `who`.
    const inner = isPluralElement(element) ? Object.values(element.options).flatMap(({ value }) => value) : [];
    return [{ name: element.value, kind: element.type }, ...argumentsOf(inner)];
  });

/**
 * Returns phrases that are printed after the id. An unknown id or an empty text ends the check at
 * once; later faults are collected, so one text can have several.
 */
const faultsOf = (language: string, id: string, text: string): string[] => {
  const original = english[id];
  if (original === undefined) return ["is no text of the application"];
  if (typeof text !== "string" || text.trim() === "") return ["is empty"];
  const kept = (original.match(NAMES) ?? []).filter((name) => !(language === "ar" && ARABIC.test(name)));
  // A set, so that a name which the English text repeats is reported once.
  const lost = new Set(kept.filter((name) => !text.includes(name)));
  const faults = Array.from(lost, (name) => `lacks the name ${name}`);
  if (isPlain(id)) {
    // Sorting lets a translation reorder its values: `{b} of {a}` and `{a}: {b}` both give
    // `{a},{b}`. A value that is dropped or repeated still makes a difference.
    const places = (some: string) => (some.match(/\{\w+\}/g) ?? []).sort().join();
    return places(text) === places(original) ? faults : [...faults, "has other places for values"];
  }
  // In ICU syntax an apostrophe directly before a brace starts quoted text, so `l'{name}` would
  // show the braces instead of the value.
  if (/'[{}]/.test(text)) faults.push("quotes a value with a straight apostrophe");
  try {
    const given = argumentsOf(parse(original));
    // Name and kind must both match: `{n, number}` is a fault where the English text has a plain
    // `{n}`. Leaving an argument out is not.
    const isGiven = ({ name, kind }: Argument) => given.some((one) => one.name === name && one.kind === kind);
    const unknown = argumentsOf(parse(text)).filter((argument) => !isGiven(argument));
    faults.push(...unknown.map(({ name }) => `uses {${name}} otherwise than the English text`));
  } catch (error) {
    faults.push(`can't be read: ${(error as Error).message}`);
  }
  return faults;
};

describe.skipIf(tables.length === 0)("the translated texts", () => {
  it.each(tables)("in $language can all be shown", ({ language, table }) => {
    const faults = Object.entries(table).flatMap(([id, text]) =>
      faultsOf(language, id, text).map((fault) => `${id} ${fault}: ${text}`),
    );
    expect(faults).toEqual([]);
    const missing = Object.keys(english).filter((id) => table[id] === undefined);
    // not an error, because missing texts are shown in English
    if (missing.length > 0) console.info(`${language} lacks ${missing.length} of ${Object.keys(english).length} texts`);
  });
});
