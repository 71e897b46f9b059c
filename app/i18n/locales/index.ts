// The languages of the interface. Every process has its own instance of this table. Its records and texts are shared
// between locales and must not be modified: for other texts create a new record (`withMessages`).
import staticDefaults from "../extracted/static/index.ts";
import { defaultFormats } from "./formats.ts";
import type { Messages } from "./messages.ts";

export { defaultFormats } from "./formats.ts";
export { type Messages, messagesFrom } from "./messages.ts";

export type Locale = {
  readonly key: string;
  /** The language tag for plural rules, numbers and dates; always equal to `key`. */
  readonly language: string;
  /** The language's own name, shown in the choosers. */
  readonly description: string;
  readonly messages: Messages;
  readonly formats: typeof defaultFormats;
};

type ReadTranslation = (key: string) => Messages;

let read: ReadTranslation = () => ({});

/** Every process says at its start where it gets the texts of a translated language, which are read when needed. */
export const readTranslationsWith = (reader: ReadTranslation): void => {
  read = reader;
};

const locale = (key: string, description: string, known?: Messages): Locale => {
  let messages = known;
  const record = { key, language: key, description, formats: defaultFormats };
  // not enumerable, so that a copy of the record doesn't read the texts
  return Object.defineProperty(record, "messages", {
    configurable: true,
    get: () => {
      messages ??= read(key);
      return messages;
    },
  }) as Locale;
};

/**
 * In the page, every English text is beside its id, so this record contains only the texts that are shown elsewhere.
 */
export const en = locale("en", "English (US)", staticDefaults);

export const locales: readonly Locale[] = [
  locale("ar", "اَلْعَرَبِيَّةُ"),
  locale("de", "Deutsch"),
  en,
  locale("en-GB", "English (UK)", {}),
  locale("en-AU", "English (AU)", {}),
  locale("es", "Español"),
  locale("it", "Italiano"),
  locale("fr", "Français"),
  locale("ja", "日本語"),
  locale("pl", "język polski"),
  locale("pt-BR", "Português do Brasil"),
  locale("zh", "中文"),
  locale("zh-HK", "中文（繁體）"),
];

export default locales;

export const withMessages = (record: Locale, messages: Messages): Locale => ({ ...record, messages });

export const localeOf = (key: string): Locale | undefined => locales.find((entry) => entry.key === key);

const otherSystemTags: Readonly<Record<string, string>> = {
  "de-AT": "de",
  "de-CH": "de",
  "de-DE": "de",
  "fr-CA": "fr",
  "fr-CH": "fr",
  "fr-FR": "fr",
  "it-IT": "it",
  "it-CH": "it",
  pt: "pt-BR",
  "pt-PT": "pt-BR",
  "zh-CN": "zh",
  "zh-TW": "zh-HK",
};

/** Returns the table's key for a system's language tag. Only exact tags match: an unlisted region gets English. */
export const appLocaleFromSystemLocale = (tag: string): string =>
  localeOf(tag)?.key ?? (Object.hasOwn(otherSystemTags, tag) ? otherSystemTags[tag] : en.key);
