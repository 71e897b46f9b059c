import { type RefObject, useEffect, useEffectEvent, useRef } from "react";
import { modalHidden, modalVisible } from "#app/actions/application/pageFrame.ts";
import { isFocusLost } from "#app/helpers/dom.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/**
 * The open dialogs, the top one last. Only that one handles events: a dialog that opened another one stays open below
 * it.
 */
const openFrames: RefObject<HTMLElement | null>[] = [];

const routesWithoutMenu = ["/error", "/closing", "/shutdown", "/invalidRPCVersion"];

/** Handles clicks and keys outside of a dialog, and returns the container for its frame. */
export const useModal = (onCancelModal?: () => void) => {
  const modalRef = useRef<HTMLDivElement>(null);
  const isPressedWithin = useRef(false);

  const mouseUp = useEffectEvent((event: MouseEvent) => {
    if (openFrames.at(-1) !== modalRef) return;
    event.stopImmediatePropagation();
    const target = event.target as Node;
    const isWithin = isPressedWithin.current || modalRef.current?.contains(target);
    isPressedWithin.current = false;
    // The first click of a double click may have opened the dialog. An element that the click itself removed does not
    // count as outside.
    if (!isWithin && event.detail < 2 && target.isConnected) onCancelModal?.();
  });
  const onKeyDown = useEffectEvent(({ key, target }: KeyboardEvent) => {
    if (key !== "Escape" || openFrames.at(-1) !== modalRef) return;
    // the Escape key closes an open menu first
    if (!(target as Element).closest("[role=combobox][aria-expanded=true]")) onCancelModal?.();
  });

  useEffect(() => {
    const up = (event: MouseEvent) => mouseUp(event);
    const down = (event: KeyboardEvent) => onKeyDown(event);
    openFrames.push(modalRef);
    document.addEventListener("mouseup", up);
    // in the capture phase, because afterwards the menu is already closed
    document.addEventListener("keydown", down, { capture: true });
    return () => {
      openFrames.splice(openFrames.indexOf(modalRef), 1);
      document.removeEventListener("mouseup", up);
      document.removeEventListener("keydown", down, { capture: true });
    };
  }, []);

  return {
    showingSidebarMenu: useSelector(
      (state) => selectors.showingSidebarMenu(state) && !routesWithoutMenu.includes(selectors.location(state).pathname),
    ),
    expandSideBar: useSelector(selectors.expandSideBar),
    modalRef,
    /** Called for a press in the dialog, or in a menu of it that is rendered elsewhere in the page. */
    notePress: () => {
      isPressedWithin.current = true;
    },
  };
};

/** A button that is disabled while its dialog's action runs can't be focused yet: it is focused once it is enabled. */
const giveFocusBack = (to: HTMLElement) => {
  if (!isFocusLost() || !to.isConnected) return;
  to.focus();
  if (!to.matches(":disabled")) return;
  const busy = new MutationObserver(() => {
    if (to.matches(":disabled")) return;
    busy.disconnect();
    giveFocusBack(to);
  });
  busy.observe(to, { attributeFilter: ["disabled"] });
};

/** Sets the state that a dialog is open, and restores the focus when it closes. */
export const useOpenDialog = (): void => {
  const dispatch = useDispatch();
  const opener = useRef(document.activeElement);
  useEffect(() => {
    const { current: from } = opener;
    dispatch(modalVisible());
    return () => {
      dispatch(modalHidden());
      // the page can only be focused after it has rendered again
      setTimeout(() => {
        if (from instanceof HTMLElement) giveFocusBack(from);
      });
    };
  }, [dispatch]);
};
