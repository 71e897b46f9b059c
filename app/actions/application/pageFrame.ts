/** State around the screens: open dialogs, and whether the page body can scroll. */
import { wallet } from "#app/bridge.ts";
import { type Action, ofApplication, type Step } from "#app/store/index.ts";

const bare = <Type extends Action["type"]>(type: Type) => {
  const action = { type };
  return () => action;
};

export const modalVisible = bare("MODAL_SHOWN");
export const modalHidden = bare("MODAL_HIDDEN");
export const showAboutModalMacOS = bare("SHOW_ABOUT_MODAL_MACOS");
export const hideAboutModalMacOS = bare("HIDE_ABOUT_MODAL_MACOS");
export const showCantCloseModal = bare("SHOW_CANTCLOSE_MODAL");
export const hideCantCloseModal = bare("HIDE_CANTCLOSE_MODAL");

/**
 * The bridge shows no confirmation before it has these callbacks: the page must be covered while the confirmation is
 * open.
 */
export const listenForConfirmationDialogRequests = (): Step =>
  ofApplication((dispatch) => {
    wallet.onConfirmationDialogCallbacks(
      () => void dispatch({ type: "CONFIRMATIONDIALOG_REQUESTED" }),
      () => void dispatch({ type: "CONFIRMATIONDIALOG_HIDDEN" }),
    );
  });

export const setPageBodyScrollHandler = (scrollHandler?: (event: unknown) => void) =>
  ({ type: "SET_PAGEBODY_SCROLLHANDLER", scrollHandler }) as const;

export const setPageBodyRef = (ref: unknown) => ({ type: "SET_PAGEBODY_TOP_REF", ref }) as const;
