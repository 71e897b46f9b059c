/** Puts a text on the clipboard; answers whether it is there. The browser refuses while the window isn't in front. */
export const copyText = (text: string): Promise<boolean> =>
  navigator.clipboard.writeText(text).then(
    () => true,
    () => false,
  );
