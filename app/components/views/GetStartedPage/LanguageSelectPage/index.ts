export { LanguageSelectPage } from "./LanguageSelectPage.tsx";
