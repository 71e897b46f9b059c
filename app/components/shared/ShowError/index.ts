export { ShowError } from "./ShowError.tsx";
