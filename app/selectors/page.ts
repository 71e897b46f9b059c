/** State around the screens: the route, the side menu, notices, dialogs and scrolling. */
import type { State } from "#app/store/index.ts";
import { field, flag } from "./field.ts";
import { not } from "./fp.ts";

export const location = field("router", "location");
export const isGetStarted = (state: State) => location(state).pathname.startsWith("/getstarted/");
export const showingSidebarMenu = not(isGetStarted);
export const expandSideBar = field("sidebar", "expandSideBar");
export const sidebarOnBottom = field("sidebar", "sidebarOnBottom");

export const snackbarMessages = field("snackbar", "messages");

export const modalVisible = field("control", "modalVisible");
export const aboutModalMacOSVisible = field("control", "aboutModalMacOSVisible");
export const cantCloseModalVisible = field("control", "cantCloseModalVisible");
export const confirmationDialogModalVisible = flag("control", "confirmationDialogModalVisible");

export const pageBodyScrollHandler = field("control", "pageBodyScrollHandler");
export const pageBodyTopRef = field("control", "pageBodyTopRef");

/** The window whose size and clicks the page's components listen to. */
export const mainWindow = () => window;
