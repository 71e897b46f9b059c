export { FatalErrorPage } from "./FatalErrorPage.tsx";
