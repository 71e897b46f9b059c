/** Message texts by id. A missing or empty text shows the English one. */
export type Messages = Readonly<Record<string, string>>;

/**
 * The table of texts in a translation file that the user chose. What is no text (a file's `meta` record, say) is left
 * out; a file that is no table at all is an error.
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
