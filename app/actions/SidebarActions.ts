/** The side bar's position and state. Each command dispatches only when something changes. */
import { expandSideBar as isExpanded, sidebarOnBottom as isOnBottom } from "#app/selectors/page.ts";
import type { Step } from "#app/store/index.ts";

/**
 * The selector of the same name is imported as `isExpanded`, because the command takes its name
 * here.
 */
export const expandSideBar = (): Step => (dispatch, getState) => {
  if (!isExpanded(getState())) dispatch({ type: "EXPAND_SIDE_MENU" });
};

export const reduceSideBar = (): Step => (dispatch, getState) => {
  if (isExpanded(getState())) dispatch({ type: "REDUCE_SIDE_MENU" });
};

/**
 * A second call finds the bar at the bottom already and dispatches nothing, so callers need not
 * check first.
 */
export const sidebarToBottom = (): Step => (dispatch, getState) => {
  if (!isOnBottom(getState())) dispatch({ type: "SIDEBAR_TO_BOTTOM" });
};

/**
 * The reverse of `sidebarToBottom`.
 */
export const onSidebarLeaveBottom = (): Step => (dispatch, getState) => {
  if (isOnBottom(getState())) dispatch({ type: "SIDEBAR_LEAVE_BOTTOM" });
};
