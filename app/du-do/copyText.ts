/** Copies a text to the clipboard; returns whether it succeeded. The browser refuses while the window isn't focused. */
export const copyText = (text: string): Promise<boolean> =>
  navigator.clipboard.writeText(text).then(
    () => true,
    () => false,
  );
