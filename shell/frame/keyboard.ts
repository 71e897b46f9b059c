/**
 * Keeps the keyboard focus in a menu or a dialog: Chromium lets a page take it at any time, even from a modal dialog.
 * Call the returned function to end that: it moves the focus to the page that requested it meanwhile, or else back to
 * the previous element.
 */
export const keepKeyboard = (keeper: HTMLElement): (() => void) => {
  const ending = new AbortController();
  const { signal } = ending;
  let next = document.activeElement as HTMLElement | null;
  let current: HTMLElement | undefined;
  const noteCurrent = ({ target }: FocusEvent) => {
    current = target as HTMLElement;
  };
  const takeBack = () => {
    if (signal.aborted || !(document.activeElement instanceof HTMLIFrameElement)) return;
    next = document.activeElement;
    current?.focus();
  };
  keeper.addEventListener("focusin", noteCurrent, { signal });
  // the newly focused element is known only a moment later
  addEventListener("blur", () => setTimeout(takeBack), { signal });
  return () => {
    ending.abort();
    next?.focus();
  };
};
