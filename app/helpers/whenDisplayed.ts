/** Chromium's report that a text has first appeared on the screen. */
type PaintedElement = PerformanceEntry & { element: Element | null };

/**
 * Calls `notify` once the display shows what the document contains now: a busy display still shows what was there before.
 * Chromium reports a text that has appeared, but not if a click or key press came just then. So texts are added until it
 * reports one.
 *
 * The main process also runs this function in an empty view: it can use nothing outside itself.
 */
export const whenDisplayed = (notify: () => void): void => {
  const marks = document.createElement("div");
  // too faint and small to be seen
  marks.style.cssText = "position: fixed; top: 0; left: 0; font-size: 1px; color: rgb(128 128 128 / 1%)";
  document.body.append(marks);
  let isDisplayed = false;
  new PerformanceObserver((painted, observer) => {
    if (!(painted.getEntries() as PaintedElement[]).some(({ element }) => marks.contains(element))) return;
    isDisplayed = true;
    observer.disconnect();
    marks.remove();
    notify();
  }).observe({ type: "element" });
  const addMark = () => {
    if (isDisplayed) return;
    const mark = document.createElement("div");
    mark.setAttribute("elementtiming", "mark");
    mark.textContent = ".";
    marks.append(mark);
    // a hidden view draws no frames, and gets no further marks
    setTimeout(requestAnimationFrame, 200, addMark);
  };
  addMark();
};
