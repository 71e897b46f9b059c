export { DexPage } from "./DexPage.tsx";
