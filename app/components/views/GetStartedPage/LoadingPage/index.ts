export { LoadingPage } from "./LoadingPage.tsx";
