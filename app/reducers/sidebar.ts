/** The side menu's layout. */
import { type Bare, type Rules, type StateOf, slice } from "./core/slice.ts";

const fields = { application: { expandSideBar: true, sidebarOnBottom: false }, wallet: {} };

export type SidebarState = StateOf<typeof fields>;

export type SidebarPayloads = Record<
  "EXPAND_SIDE_MENU" | "REDUCE_SIDE_MENU" | "SIDEBAR_TO_BOTTOM" | "SIDEBAR_LEAVE_BOTTOM",
  Bare
>;

/**
 * Moving the menu to the bottom also collapses it, and leaving the bottom doesn't expand it again:
 * from expanded, SIDEBAR_TO_BOTTOM and then SIDEBAR_LEAVE_BOTTOM end with expandSideBar false
 * until EXPAND_SIDE_MENU.
 */
export const sidebar = slice(fields, {
  EXPAND_SIDE_MENU: { expandSideBar: true },
  REDUCE_SIDE_MENU: { expandSideBar: false },
  SIDEBAR_TO_BOTTOM: { expandSideBar: false, sidebarOnBottom: true },
  SIDEBAR_LEAVE_BOTTOM: { sidebarOnBottom: false },
} satisfies Rules<SidebarState, SidebarPayloads>);
