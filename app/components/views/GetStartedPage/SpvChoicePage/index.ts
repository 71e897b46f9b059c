export { SpvChoicePage } from "./SpvChoicePage.tsx";
