/** Message texts by id. A missing or empty text shows the English one. */
export type Messages = Readonly<Record<string, string>>;

/**
 * Reads the messages from a translation file that the user chose. Values that are no text (a file's `meta` record, for
 * example) are left out; throws if the file is no table at all.
 */
export const messagesFrom = (content: unknown): Messages => {
  if (typeof content !== "object" || content === null || Array.isArray(content)) {
    throw new Error("The file holds no table of message texts.");
  }
  const texts = Object.entries(content).filter(
    (entry): entry is [string, string] => entry[0] !== "meta" && typeof entry[1] === "string",
  );
  return Object.fromEntries(texts);
};
