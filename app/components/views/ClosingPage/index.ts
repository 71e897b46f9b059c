export { ClosingPage } from "./ClosingPage.tsx";
