import { useEffect } from "react";
import { quelmontInit, shutdownApp } from "#app/actions/application/applicationLife.ts";
import { listenForAppReloadRequest } from "#app/actions/application/housekeeping.ts";
import { hideAboutModalMacOS, showAboutModalMacOS, showCantCloseModal } from "#app/actions/application/pageFrame.ts";
import { expandSideBar, onSidebarLeaveBottom, reduceSideBar, sidebarToBottom } from "#app/actions/SidebarActions.ts";
import { wallet } from "#app/bridge.ts";
import { firstPaint, preloadComponents } from "#app/components/lazyComponent.tsx";
import { useMountEffect, useTimeZone } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Dispatch, ofApplication, type Step } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const MINIMUM_SIZE_BOTTOM_SIDEBAR = 768;
export const MINIMUM_SIZE_TO_REDUCE_SIDEBAR = 1179;

const RESIZE_PAUSE_MS = 200;
/** A hidden window may never be painted. */
const PAINT_TIMEOUT_MS = 1000;

/** Prevents the default action of a link without an address, which would reload the page. */
const stopEmptyLink = (event: MouseEvent) => {
  const link = event.target instanceof Element && event.target.closest("a");
  if (link && !link.getAttribute("href")) stop(event);
};

const stop = (event: Event) => {
  event.stopPropagation();
  event.preventDefault();
};

const placeSideBar = (dispatch: Dispatch) => {
  const { innerWidth } = window;
  if (innerWidth <= MINIMUM_SIZE_BOTTOM_SIDEBAR) return dispatch(sidebarToBottom());
  dispatch(onSidebarLeaveBottom());
  dispatch(innerWidth <= MINIMUM_SIZE_TO_REDUCE_SIDEBAR ? reduceSideBar() : expandSideBar());
};

/** Moves the side bar according to the window's width, shortly after a resize begins. */
const followWidth = (dispatch: Dispatch) => {
  let isWaiting = false;
  const onResize = () => {
    if (isWaiting) return;
    isWaiting = true;
    setTimeout(() => {
      isWaiting = false;
      placeSideBar(dispatch);
    }, RESIZE_PAUSE_MS);
  };
  window.addEventListener("resize", onResize);
  onResize();
};

const reload = () => {
  wallet.log("info", "Main app received reload UI request");
  wallet.requestUIReload();
};

/** Shows first what closing would interrupt; the user may then close anyway. */
const closeIfIdle = ofApplication<unknown>((dispatch, getState) => {
  const state = getState();
  if (!selectors.getRunningIndicator(state) && !selectors.hasTicketFeeError(state)) return dispatch(shutdownApp());
  wallet.log("warn", "A process is still running, preventing shutdown");
  dispatch(showCantCloseModal());
});

const showAboutBox: Step = (dispatch, getState) => {
  if (!selectors.modalVisible(getState())) dispatch(showAboutModalMacOS());
};

const afterFirstPaint = (work: () => void) => {
  const hidden = new Promise((resolve) => setTimeout(resolve, PAINT_TIMEOUT_MS));
  void Promise.race([firstPaint(), hidden]).then(work);
};

/** After a reload a wallet may be open already: these requests are answered also when it has closed. */
const listenToMainProcess = ofApplication((dispatch) => {
  dispatch(quelmontInit());
  dispatch(listenForAppReloadRequest(reload));
  wallet.onCheckCanClose(() => dispatch(closeIfIdle));
  wallet.onShowAboutModal(() => dispatch(showAboutBox));
  wallet.log("info", "Main app container mounted");
});

/** Starts the application, and answers the main process's requests to the page. */
export const useApp = () => {
  const dispatch = useDispatch();
  const locale = useSelector(selectors.locale);
  const systemTimeZone = useTimeZone();
  const isUTC = useSelector(selectors.timezone) === "utc";

  useMountEffect(() => {
    window.addEventListener("click", stopEmptyLink);
    // a middle click would open a window
    window.addEventListener("auxclick", stop);
    followWidth(dispatch);
    // not earlier: synchronous calls to the bridge block the page, and the first request to a service blocks the main
    // process
    afterFirstPaint(() => dispatch(listenToMainProcess));
    void firstPaint().then(preloadComponents);
  });

  useEffect(() => {
    document.documentElement.lang = locale.language;
  }, [locale]);

  return {
    locale,
    timeZone: isUTC ? "UTC" : systemTimeZone,
    uiAnimations: useSelector(selectors.uiAnimations),
    aboutModalMacOSVisible: useSelector(selectors.aboutModalMacOSVisible),
    hideAboutModalMacOS: () => dispatch(hideAboutModalMacOS()),
  };
};
