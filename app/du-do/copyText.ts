let write = (text: string): unknown => navigator.clipboard.writeText(text);

/** Replaces the browser's own way to copy, which may not be allowed. */
export const copyWith = (way: typeof write): void => {
  write = way;
};

/** Copies a text to the clipboard; returns whether it succeeded. It fails while the window isn't focused. */
export const copyText = async (text: string): Promise<boolean> => {
  try {
    await write(text);
    return true;
  } catch {
    return false;
  }
};
