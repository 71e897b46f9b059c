export { ShutdownPage } from "./ShutdownPage.tsx";
