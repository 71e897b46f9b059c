export const isPlainString = (value: unknown): value is string => typeof value === "string";

export const addSpacingAroundText = (text: string): string => ` ${text} `;

/** Without line breaks and invisible characters, somebody else's words can't look like a message of their own. */
export const oneLine = (text: string): string => text.replace(/[\s\p{C}]+/gu, " ");

/** Reduces a server's own words to one short line. */
export const shortRemark = (text: string): string => oneLine(text).replace(/^(.{100}).+/u, "$1…");

/**
 * Reduces a typed amount to its valid characters: empty, or digits with at most one point. A comma counts as a point.
 */
export const restrictToStdDecimalNumber = (typed: string): string => {
  const points = typed
    .replaceAll(",", ".")
    .replace(/[^0-9.]/g, "")
    .replace(/\.{2,}/g, ".");
  const number = points.startsWith(".") ? `0${points}` : points;
  return /^\d*(\.\d*)?/.exec(number)?.[0] ?? "";
};

/** Truncates and never rounds, so that the remaining digits are those that were typed. */
export const limitFractionalDigits = <V>(value: V, digits?: number): V | string => {
  if (!isPlainString(value) || !digits) return value;
  const number = /(\d+)\.(\d*)/.exec(value);
  if (!number || number[2].length <= digits) return value;
  return `${number[1]}.${number[2].slice(0, digits)}`;
};

/** Invisible characters, except those that join the parts of an emoji. */
const INVISIBLE =
  /(?!(?<=[\p{Extended_Pictographic}\p{Emoji_Modifier}]\ufe0f?)[\ufe0f\u200d])[\p{Default_Ignorable_Code_Point}\p{Bidi_Control}\p{Control}\u2800\ufff9-\ufffc]/gu;

/** All white space but a single space between two words, which is wider in East Asian texts. */
const UNUSUAL_SPACE = /(?!(?<=\S)[ \u3000](?=\S))\s/gu;

/** Letters that look like Latin ones, in a word that has some of those, too. */
const MIXED_LETTER =
  /(?<=\p{Script=Latin}\p{L}*)[\p{Script=Cyrillic}\p{Script=Greek}]|[\p{Script=Cyrillic}\p{Script=Greek}](?=\p{L}*\p{Script=Latin})/gu;

const asCode = (character: string) => `\\u{${character.codePointAt(0)?.toString(16)}}`;

/** Writes as codes what would make two different names look the same: invisible characters, unusual spaces, mixed alphabets. */
export const withVisibleLetters = (name: string): string =>
  name.replace(INVISIBLE, asCode).replace(UNUSUAL_SPACE, asCode).replace(MIXED_LETTER, asCode);

const ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
// Bytes from this value on are discarded: they would make the first letters more likely than the others.
const FAIR_BYTES = 256 - (256 % ALPHABET.length);

/** Random letters and digits from the system's secure source, used for credentials. */
export const makeRandomString = (length: number): string => {
  let text = "";
  while (text.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length - text.length))) {
      if (byte < FAIR_BYTES) text += ALPHABET[byte % ALPHABET.length];
    }
  }
  return text;
};
