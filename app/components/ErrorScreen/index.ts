export { ErrorScreen } from "./ErrorScreen.tsx";
export { ScreenBoundary } from "./ScreenBoundary.tsx";
