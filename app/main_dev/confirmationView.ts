/**
 * The confirmation view: a separate page over the wallet window, in which the user accepts or rejects an action of the
 * bridge. An answer counts only when it comes from the view itself, once, and for the question that it names.
 *
 * A page can try to have its user accept what he hasn't read. `pageBlocker.ts` keeps it from covering or imitating a question,
 * `clicks.ts` notices many clicks before it, and the view's own `acceptButton.ts` ignores presses that come too early.
 */
import type { BrowserWindow, WebContents, WebContentsView } from "electron";
import type { Question, Recipient, ShownQuestion, ViewEvents } from "#app/constants/channels.ts";
import type { Network } from "#app/constants/quelmont.ts";
import { watchClicks } from "./clicks.ts";
import { log, logError } from "./logging.ts";
import type { PageBlocker } from "./pageBlocker.ts";
import { sendToPage } from "./recipients.ts";

type Size = { width: number; height: number };

const firstHeight = 380;
const margin = 10;

/** The view's bounds, centred over a window of the given outer size. */
export const getConfirmBrowserViewBounds = (window: Size, wantedHeight = firstHeight) => {
  const width = window.width > 520 ? Math.min(540, window.width) : window.width - 2 * margin;
  const height = window.height > wantedHeight ? wantedHeight : window.height - 2 * margin;
  return {
    x: Math.trunc((window.width - width) / 2),
    y: Math.trunc((window.height - height) / 2),
    width,
    height,
  };
};

export type Confirmation = {
  ask: (question: Question) => Promise<void>;
  /** Rejects a question without showing it. */
  refuse: (question: Question) => void;
  place: (heightPx?: number) => void;
  reply: (id: string, isAccepted: boolean) => void;
  /** Rejects an open question, because the wallet or the run that asked it ends. */
  end: () => void;
};

export const overlayConfirmation = (
  window: BrowserWindow,
  view: WebContentsView,
  cover: WebContentsView,
  blocker: PageBlocker,
  getNetwork: () => Network | undefined,
): Confirmation => {
  // a page can keep the window empty for long, and its user goes on clicking there
  const hasManyClicks = watchClicks(window, window.webContents, cover.webContents);
  /** The question that is open now. */
  let question: Question | undefined;
  /** The same, once the page is covered. */
  let shown: ShownQuestion | undefined;
  /** Whom the user has paid since the start. The page could say that a payment has failed, and ask for another one. */
  const paid = new Set<string>();
  let isLoaded = false;
  const page: Recipient<ViewEvents> = view.webContents;

  /** On Linux, the window would become the active one, and take the keys that the user types in another program. */
  const focus = (contents: WebContents) => {
    if (window.isFocused()) contents.focus();
  };

  const fill = () => {
    if (shown && isLoaded) page.send("fill-confirmation-dialog-contents", shown);
  };

  const measure = () => {
    if (shown && isLoaded) page.send("change-confirmation-dialog-height");
  };

  const place = (heightPx?: number) => {
    const [width, height] = window.getSize();
    const bounds = getConfirmBrowserViewBounds({ width, height }, heightPx);
    // title bar and menu take part of the window's height: the buttons must stay visible in the rest
    const [, contentHeight] = window.getContentSize();
    view.setBounds({ ...bounds, height: Math.min(bounds.height, contentHeight - bounds.y) });
  };

  const detach = () => {
    if (!question) return;
    question = undefined;
    shown = undefined;
    window.contentView.removeChildView(view);
    blocker.unblock();
  };

  // the view needs its size for the first layout, before it is shown
  place();
  view.webContents.on("did-finish-load", () => {
    isLoaded = true;
    fill();
    measure();
  });
  view.webContents.on("render-process-gone", () => {
    isLoaded = false;
  });
  window.on("resize", measure);
  // Electron gives the focus to the page below when the user returns to the window
  const takeFocus = () => {
    if (shown) focus(view.webContents);
  };
  window.on("focus", () => {
    // who returns from another window, where he may have clicked again and again, reads it from the beginning
    fill();
    takeFocus();
  });
  cover.webContents.on("focus", takeFocus);
  // during the event, Electron would still give the focus to the page
  window.webContents.on("focus", () => setImmediate(takeFocus));
  // A question ends with the document that asked it, which can still ask after the navigation has started.
  window.webContents.on("did-navigate", detach);

  const answer = ({ id }: Question, isAccepted: boolean) =>
    sendToPage(window.webContents, "confirmation-webframe-reply", id, isAccepted);
  const end = (isAccepted: boolean) => {
    if (!question) return;
    answer(question, isAccepted);
    detach();
    focus(window.webContents);
  };

  const refuse = (refused: Question) => answer(refused, false);

  return {
    refuse,
    ask: async (wanted) => {
      // the bridge asks one question at a time; another one would appear under the pointer of a user who accepts the first
      if (question) {
        log("error", "Rejected a confirmation that was requested while another one was open");
        return refuse(wanted);
      }
      question = wanted;
      await blocker.block().catch((error) => {
        // without an answer, the page could never ask again
        logError("The wallet page could not be covered", error);
        if (question === wanted) end(false);
      });
      if (question !== wanted) return;
      const { payees = [], warning = [] } = wanted.payment ?? {};
      const content = payees.some((payee) => paid.has(payee)) ? [...warning, ...wanted.content] : wanted.content;
      shown = { ...wanted, content, followsManyClicks: hasManyClicks(), network: getNetwork() };
      fill();
      window.contentView.addChildView(view);
      view.setBackgroundColor("#ffffffff");
      place();
      measure();
      takeFocus();
    },
    place,
    reply: (id, isAccepted) => {
      // the answer to a question that has just ended may arrive after the next one was asked
      if (shown?.id !== id) return log("warn", "The confirmation view answered a question that has ended");
      // the page could have opened another wallet since
      const counts = isAccepted && shown.network === getNetwork();
      if (counts) for (const payee of shown.payment?.payees ?? []) paid.add(payee);
      end(counts);
    },
    end: () => end(false),
  };
};
