export { LNPage } from "./LNPage.tsx";
