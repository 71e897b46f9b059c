/**
 * Keeps the keyboard in a menu or a box: Chromium lets a page take it at any time, even from a modal dialog.
 * The answer ends that, and gives the keyboard to the page that asked for it meanwhile, else back to where it was.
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
  // only a moment later does it show who has taken it
  addEventListener("blur", () => setTimeout(takeBack), { signal });
  return () => {
    ending.abort();
    next?.focus();
  };
};
