import { type RefObject, useEffect, useEffectEvent, useRef } from "react";
import { modalHidden, modalVisible } from "#app/actions/application/pageFrame.ts";
import { isFocusLost } from "#app/helpers/dom.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The open frames, the last one on top. Only that one listens: a dialog that opened another one stays below it. */
const openFrames: RefObject<HTMLElement | null>[] = [];

const placesWithoutMenu = ["/error", "/shutdown", "/invalidRPCVersion"];

/** Mouse and keyboard outside of a dialog, and where its frame stands. */
export const useModal = (onCancelModal?: () => void) => {
  const modalRef = useRef<HTMLDivElement>(null);
  const isPressedWithin = useRef(false);

  const mouseUp = useEffectEvent((event: MouseEvent) => {
    if (openFrames.at(-1) !== modalRef) return;
    event.stopImmediatePropagation();
    const target = event.target as Node;
    const isWithin = isPressedWithin.current || modalRef.current?.contains(target);
    isPressedWithin.current = false;
    // what the press itself removed was no place outside
    if (!isWithin && target.isConnected) onCancelModal?.();
  });
  const onKeyDown = useEffectEvent(({ key, target }: KeyboardEvent) => {
    if (key !== "Escape" || openFrames.at(-1) !== modalRef) return;
    // the key closes an open menu first
    if (!(target as Element).closest("[role=combobox][aria-expanded=true]")) onCancelModal?.();
  });

  useEffect(() => {
    const up = (event: MouseEvent) => mouseUp(event);
    const down = (event: KeyboardEvent) => onKeyDown(event);
    openFrames.push(modalRef);
    document.addEventListener("mouseup", up);
    // before the menu hears of it: after that it is closed
    document.addEventListener("keydown", down, { capture: true });
    return () => {
      openFrames.splice(openFrames.indexOf(modalRef), 1);
      document.removeEventListener("mouseup", up);
      document.removeEventListener("keydown", down, { capture: true });
    };
  }, []);

  return {
    showingSidebarMenu: useSelector(
      (state) => selectors.showingSidebarMenu(state) && !placesWithoutMenu.includes(selectors.location(state).pathname),
    ),
    expandSideBar: useSelector(selectors.expandSideBar),
    modalRef,
    /** For the box: it also hears of presses in menus that it drew elsewhere in the page. */
    notePress: () => {
      isPressedWithin.current = true;
    },
  };
};

/** A button that is busy with what its dialog asked for can't have the focus yet: it takes it once it is free. */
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

/** Tells the page that a dialog is open, and gives the keyboard back to where it came from. */
export const useOpenDialog = (): void => {
  const dispatch = useDispatch();
  const opener = useRef(document.activeElement);
  useEffect(() => {
    const { current: from } = opener;
    dispatch(modalVisible());
    return () => {
      dispatch(modalHidden());
      // the page behind takes the focus only once it is drawn anew
      setTimeout(() => {
        if (from instanceof HTMLElement) giveFocusBack(from);
      });
    };
  }, [dispatch]);
};
