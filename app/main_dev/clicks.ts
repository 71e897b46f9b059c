import type { WebContents } from "electron";

/** More than between the clicks of a double click. */
const REST_MS = 500;

/**
 * Resolves when the user no longer clicks on the page. A dialog takes clicks at once: the second half of a double click on
 * the page would answer it, or choose a file there.
 */
export const clicksEnded = (page: Pick<WebContents, "on" | "off">): Promise<void> =>
  new Promise((resolve) => {
    const end = () => {
      page.off("input-event", onInput);
      resolve();
    };
    let timer = setTimeout(end, REST_MS);
    const onInput = (_event: unknown, { type }: { type: string }) => {
      if (type !== "mouseDown") return;
      clearTimeout(timer);
      timer = setTimeout(end, REST_MS);
    };
    page.on("input-event", onInput);
  });
