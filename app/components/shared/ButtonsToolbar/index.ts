export { ButtonsToolbar } from "./ButtonsToolbar.tsx";
